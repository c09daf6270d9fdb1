// Services behind interfaces. A component on the kernel's object or below that has the interface serves it; where there
// is none, or none that can be initialised, a fallback does, which is mostly the interface itself with its neutral
// answers. Once the contexts stand, services are injected like everything else.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/TypeName.h"
#include "engine/inject/Context.h"
#include "framework/kernel/Fwd.h"

namespace framework {

class IService {
 public:
  virtual ~IService() = default;
  virtual Routine InitService(ServiceResolver& resolver) { co_return; }  // one that throws does not serve
};

class ServiceResolver {
 public:
  explicit ServiceResolver(GameApplication& kernel) : kernel_(kernel) {}

  // When a service is looked for: first of all, or once the modules below stage 0 are ready.
  enum class Turn { First, BeforeModules };

  template <class Service, class Fallback = Service>
  void AddService(Turn turn) {
    slots_.push_back(std::make_unique<SlotOf<Service, Fallback>>(turn));
  }
  void AddProviders(const std::vector<IService*>& providers);  // asked in this order

  struct Slot {
    explicit Slot(Turn turn) : turn(turn) {}
    virtual ~Slot() = default;
    virtual std::string Name() const = 0;
    virtual bool Fits(IService& provider) const = 0;
    virtual void Use(IService& provider) = 0;
    virtual IService& UseFallback(GameApplication& kernel) = 0;
    virtual void Bind(Context& context) = 0;
    const Turn turn;
  };
  const std::vector<std::unique_ptr<Slot>>& Slots() const { return slots_; }
  Routine Resolve(Slot& slot);

  template <class Service>
  std::shared_ptr<Service> Get() const {
    for (const auto& slot : slots_)
      if (const auto* found = dynamic_cast<SlotFor<Service>*>(slot.get())) return found->service;
    return nullptr;
  }
  void BindAll(Context& context);  // each as its interface

 private:
  template <class Service>
  struct SlotFor : Slot {
    using Slot::Slot;
    std::string Name() const override { return engine::TypeName(typeid(Service)); }
    bool Fits(IService& provider) const override { return dynamic_cast<Service*>(&provider) != nullptr; }
    void Use(IService& provider) override {
      service = std::shared_ptr<Service>(std::shared_ptr<void>(), dynamic_cast<Service*>(&provider));
    }
    void Bind(Context& context) override { context.BindValue(service, engine::Reach::Shared); }
    std::shared_ptr<Service> service;
  };
  template <class Service, class Fallback>
  struct SlotOf final : SlotFor<Service> {
    using SlotFor<Service>::SlotFor;
    IService& UseFallback(GameApplication& kernel) override {
      if constexpr (std::is_constructible_v<Fallback, GameApplication&>) {
        this->service = std::make_shared<Fallback>(kernel);
      } else {
        this->service = std::make_shared<Fallback>();
      }
      return *this->service;
    }
  };
  struct Provider {
    IService* service;
    enum class State { Dormant, Active, Failed } state = State::Dormant;
  };
  Routine Initialise(Provider& provider);

  GameApplication& kernel_;
  std::vector<std::unique_ptr<Slot>> slots_;
  std::vector<Provider> providers_;
};

}  // namespace framework
