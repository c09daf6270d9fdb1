// Resources by name for the framework's own parts: templates of popups, pictures, settings. A cascading look-up goes
// through the framework's folders first, so that a build can replace what the framework brings.
#pragma once

#include "engine/frame/Task.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/Resources.h"

namespace framework {

enum class Cascade { No, Yes };

class EngineAssetManager : public IService {
 public:
  explicit EngineAssetManager(GameApplication& kernel) : _owner(kernel) {}

  // Null and a warning when there is none, or none of that type.
  template <class T>
  std::shared_ptr<T> GetResource(const std::string& name, Cascade cascade = Cascade::No) const {
    const World& world = _owner.GetWorld();
    std::shared_ptr<T> found;
    if (cascade == Cascade::Yes) found = FindFrameworkResource<T>(world, name);
    if (!found) found = world.assets->Find<T>(name);
    if (!found) CoreLogger::LogWarning("EngineResourceManager", "resource {0} not found in framework paths!", name);
    return found;
  }

  // The same as a task, which settles in the next frame.
  template <class T>
  engine::Task<std::shared_ptr<T>> LoadResource(const std::string& name) const {
    const engine::Task<std::shared_ptr<T>> task;
    _owner.StartRoutine(Settle(task, GetResource<T>(name)));
    return task;
  }

  // By their names; those that were not found are null.
  template <class T>
  engine::OrderedMap<std::string, std::shared_ptr<T>> LoadResources(const std::vector<std::string>& names) const {
    engine::OrderedMap<std::string, std::shared_ptr<T>> resources;
    for (const std::string& name : names) resources[name] = GetResource<T>(name);
    return resources;
  }

 private:
  template <class T>
  static Routine Settle(engine::Task<std::shared_ptr<T>> task, std::shared_ptr<T> resource) {
    co_await engine::NextFrame{};
    task.Resolve(std::move(resource));
  }

  GameApplication& _owner;
};

// The name by which it is asked for.
using IAssetManager = EngineAssetManager;

}  // namespace framework
