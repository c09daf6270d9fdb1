// Services behind interfaces. Several may be able to serve one: components on the kernel's object or below, and
// fallbacks that are made when no component does, which is mostly the interface itself with its neutral answers. The
// first that can be initialised serves from then on; one that cannot is never asked again. Once the contexts stand,
// services are injected like everything else.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/inject/Context.h"
#include "framework/kernel/Tasks.h"

namespace framework {

// Interfaces that one object is to serve together derive from it virtually.
class IService {
 public:
  virtual ~IService() = default;
  virtual Routine InitService(ServiceResolver& resolver) { co_return; }  // one that throws does not serve
};

class ServiceResolver {
 public:
  explicit ServiceResolver(GameApplication& kernel) : kernel_(kernel) {}

  // Declares it. Who already serves something else is only taken for declared ones.
  template <class Service>
  void AddService() {
    SlotOf<Service>().isDeclared = true;
  }
  template <class Service>
  bool IsServiceKnown() {
    return SlotOf<Service>().isDeclared || SlotOf<Service>().provider;
  }

  // The lowest priority is asked first, and of the same the one that came first. Each is added once.
  void AddProvider(IService& provider, int priority = 0);
  int AddProviders(const std::vector<IService*>& providers);  // how many of them are new
  bool IsProviderKnown(const IService& provider) const;
  // A fallback for this service, behind those that it has. One of the same type takes its place.
  template <class Service, class Provider = Service>
  void AddProvider(std::type_identity_t<std::function<std::shared_ptr<Provider>()>> factory) {
    AddFactory(SlotOf<Service>(), {typeid(Provider), std::move(factory)});
  }

  // Null when nobody can serve it. The first form initialises within the call, which a provider that needs frames does
  // not bear; the second tells Done or Cancelled, perhaps frames later.
  template <class Service>
  std::shared_ptr<Service> Get() {
    Slot& slot = SlotOf<Service>();
    if (!Fetch(slot)) RunAtOnce(Activate(slot, Pace::AtOnce));
    return std::dynamic_pointer_cast<Service>(slot.provider);
  }
  template <class Service>
  void Get(std::function<void(TaskEnding, std::shared_ptr<Service>)> handler) {
    Find(SlotOf<Service>(), [handler = std::move(handler)](const std::shared_ptr<IService>& found) {
      handler(found ? TaskEnding::Done : TaskEnding::Cancelled, std::dynamic_pointer_cast<Service>(found));
    });
  }
  void StartProviders();  // for all that is declared and has none yet

  std::vector<IService*> Providers() const;        // who was not asked yet, then the active ones
  std::vector<IService*> ActiveProviders() const;  // in the order in which they became it
  void BindAll(Context& context);                  // what is declared, each as its interface

 private:
  using ServicePtr = std::shared_ptr<IService>;
  enum class Pace { AtOnce, OverFrames };
  struct Factory {
    std::type_index provider;
    std::function<ServicePtr()> make;
  };
  struct Slot {
    const std::type_info* type;
    bool (*fits)(const IService& provider);
    void (*bind)(Context& context, const ServicePtr& provider);
    bool isDeclared = false;
    std::vector<Factory> factories = {};
    ServicePtr provider = {};
    std::shared_ptr<ITask<ServicePtr>> search = {};
    std::string Name() const;
  };
  struct Dormant {
    ServicePtr provider;
    int priority;
  };

  template <class Service>
  Slot& SlotOf() {
    const auto known = std::ranges::find_if(slots_, [](const Slot& slot) { return *slot.type == typeid(Service); });
    if (known != slots_.end()) return *known;
    return slots_.emplace_back(Slot{
        &typeid(Service), [](const IService& provider) { return dynamic_cast<const Service*>(&provider) != nullptr; },
        [](Context& context, const ServicePtr& provider) {
          context.BindValue(std::dynamic_pointer_cast<Service>(provider), engine::Reach::Shared);
        }});
  }
  static void AddFactory(Slot& slot, Factory factory);
  bool Fetch(Slot& slot);
  void Find(Slot& slot, std::function<void(const ServicePtr&)> tell);
  ServicePtr TakeDormant(const Slot& slot);
  Routine Activate(Slot& slot, Pace pace);

  GameApplication& kernel_;
  std::deque<Slot> slots_;  // they stay in their places
  std::vector<Dormant> dormant_;
  std::vector<ServicePtr> active_, failed_;
};

}  // namespace framework
