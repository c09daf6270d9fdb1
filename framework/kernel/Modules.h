// The large building blocks that the kernel brings up: components on its object or below. A module is initialised with
// its stage, below 0, 0 or above 0, side by side with the others of it, and started once all stand.
//
//   class GameDbInitializer : public Module {
//     Routine ModuleInitializer() override { database_ = Open(); co_return; }  // what it throws makes it a failed one
//   };
#pragma once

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

 protected:
  GameApplication& Kernel() const;
};

// Finds the modules and brings them up. One that fails is told in the log and left out of all that follows.
class ModuleContainer {
 public:
  explicit ModuleContainer(TaskFactory& kernel);

  Routine Init(int fromStage, int toStage);  // both within
  void Start();                              // in the order in which they were ready

  // One that is ready, by its own type and not that of a base; null otherwise.
  template <class T>
  T* Get() const {
    for (Module* module : ready_)
      if (typeid(*module) == typeid(T)) return static_cast<T*>(module);
    return nullptr;
  }

 private:
  TaskFactory& kernel_;
  std::vector<Module*> available_, ready_;
  bool started_ = false;
};

}  // namespace framework
