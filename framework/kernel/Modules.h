// The large building blocks that the kernel brings up: components on its object or below. A module is initialised with
// its stage, below 0, 0 or above 0, side by side with the others of it, or earlier if somebody asks for it. It is
// started once all stand, and stopped at the end of the game.
//
//   class GameDbInitializer : public Module {
//     Routine ModuleInitializer() override { database_ = Open(); co_return; }  // what it throws makes it a failed one
//   };
#pragma once

#include <deque>
#include <typeindex>
#include <vector>

#include "framework/kernel/Tasks.h"

namespace framework {

class Module : public TaskFactory {
 public:
  int loadingStage = 0;
  FIELDS_AFTER(TaskFactory, Module, loadingStage)

  virtual int Stage() const { return loadingStage; }
  virtual Routine ModuleInitializer() { co_return; }
  virtual void StartModule() {}
  virtual void UpdateModule(float timeDelta) {}  // in each frame from then on
  virtual void StopModule() {}                   // all objects of the game have had their OnDestroy
  virtual void Terminate() {}                    // right after it

 protected:
  GameApplication& Kernel() const;
};

// Finds the modules and brings them up. One that fails is told in the log and left out of all that follows.
class ModuleContainer {
 public:
  explicit ModuleContainer(GameApplication& kernel) : kernel_(kernel) {}
  void Collect();  // those that there are at that moment

  // Initialises those of these stages, both within: one after the other within the call, or side by side, and the
  // handler hears when none is left.
  void Init(int fromStage, int toStage);
  void Init(int fromStage, int toStage, std::function<void()> handler);

  // All that are ready, in the order in which they became it.
  void Start();
  void Update(float seconds);
  void Stop();
  bool IsStarted() const { return started_; }

  // One by its own type and not that of a base; null when there is none, or it has failed or gone. One whose stage has
  // not come is brought up: within the call, or with a handler over frames.
  template <class T>
  T* Get() {
    return static_cast<T*>(Provide(typeid(T)));
  }
  template <class T>
  void Get(std::function<void(TaskEnding, T*)> handler) {
    Provide(typeid(T), [handler = std::move(handler)](TaskEnding ending, Module* module) {
      handler(ending, static_cast<T*>(module));
    });
  }

 private:
  enum class State { Available, InPass, OnDemand, Ready, Failed };
  struct Entry {
    Module* module;
    engine::LifeSign sign;  // it may destroy itself
    std::type_index type;
    std::string name;
    State state = State::Available;
    TaskPtr task = {};
    TaskEnding ending = TaskEnding::Cancelled;
  };
  using Answer = std::function<void(TaskEnding, Module*)>;

  std::vector<Entry*> Choose(int fromStage, int toStage);
  Entry* Find(const std::type_info& type);
  Module* Provide(const std::type_info& type);
  void Provide(const std::type_info& type, Answer answer);
  void Begin(Entry& entry, State state);
  bool Handle(Entry& entry, State state);
  void Settle(Entry& entry, TaskEnding ending);
  void StartOne(Entry& entry);

  GameApplication& kernel_;
  std::deque<Entry> all_;  // they stay in their places
  std::vector<Entry*> ready_;
  bool started_ = false, stopped_ = false;
};

}  // namespace framework
