#include "framework/kernel/Modules.h"

#include "engine/data/TypeName.h"
#include "engine/object/SceneObject.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/Logger.h"

namespace framework {

using CoreLogger::LogDebug;
using CoreLogger::LogError;
using CoreLogger::LogWarning;
using engine::TypeNameOf;

namespace {

constexpr auto logModule = LoggerModules::GameApplication;

}  // namespace

GameApplication& Module::Kernel() const {
  return *Object().FindAbove<GameApplication>();
}

ModuleContainer::ModuleContainer(TaskFactory& kernel) : kernel_(kernel) {
  for (Module* module : kernel.Object().FindAll<Module>()) {
    const bool known =
        std::ranges::any_of(available_, [=](Module* other) { return typeid(*other) == typeid(*module); });
    if (known) {
      LogError(logModule, "there are two modules {0}; the second is left out", TypeNameOf(*module));
    } else {
      available_.push_back(module);
    }
  }
}

Routine ModuleContainer::Init(int fromStage, int toStage) {
  LogDebug(logModule, "initialising modules of stages {0} to {1}; total available: {2}", fromStage, toStage,
           available_.size());
  std::vector<Module*> chosen;
  std::erase_if(available_, [&](Module* module) {
    const bool wanted = module->Stage() >= fromStage && module->Stage() <= toStage;
    if (wanted) chosen.push_back(module);
    return wanted;
  });
  std::vector<TaskPtr> tasks;
  auto remaining = std::make_shared<std::size_t>(chosen.size());
  for (Module* module : chosen) {
    LogDebug(logModule, "located module {0} - starting init", TypeNameOf(*module));
    tasks.push_back(
        module->FromEnumerableAction([module] { return module->ModuleInitializer(); }, TypeNameOf(*module)));
    tasks.back()->Done.Once(module, [this, module, remaining](TaskEnding ending) {
      if (IsOk(ending)) ready_.push_back(module);
      LogDebug(logModule, "{0} module {1} ({2}); {3} modules remaining",
               IsOk(ending) ? "successfully done with" : "failed with", TypeNameOf(*module), engine::NameOf(ending),
               --*remaining);
    });
  }
  const TaskPtr all = kernel_.Parallelize(std::move(tasks));
  all->Start();
  co_await engine::Until{[all] { return all->IsOver(); }};
}

void ModuleContainer::Start() {
  if (std::exchange(started_, true)) return LogWarning(logModule, "Start called twice!");
  for (Module* module : std::vector(ready_)) {
    LogDebug(logModule, "starting module {0}", TypeNameOf(*module));
    try {
      module->StartModule();
    } catch (const std::exception& fault) {
      LogError(logModule, "failed to initialize module {0}:{1}", TypeNameOf(*module), fault.what());
      std::erase(ready_, module);
    }
  }
}

}  // namespace framework
