// Resources by name for the framework's own parts: templates of popups, pictures, settings. A cascading look-up goes
// through the framework's folders first, so that a build can replace what the framework brings. Where the kernel's
// template has an AssetManager (BundleManager.h), what its server hands out comes first of all.
#pragma once

#include "engine/frame/Task.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/Resources.h"

namespace framework {

enum class Cascade { No, Yes };

class IAssetManager : public IService {
 public:
  template <class T>
  using Resources = engine::OrderedMap<std::string, std::shared_ptr<T>>;

  // Null and a warning when there is none, or none of that type.
  template <class T>
  std::shared_ptr<T> GetResource(const std::string& name, Cascade cascade = Cascade::No) {
    return Pick<T>(FindPlace(name), name, cascade);
  }
  // The same as a task, which settles in the next frame or when its bundle is here.
  template <class T>
  engine::Task<std::shared_ptr<T>> LoadResource(const std::string& name) {
    const engine::Task<std::shared_ptr<T>> task;
    Runner().StartRoutine(Load(task, name));
    return task;
  }
  // By their names, one after the other; those that were not found are null.
  template <class T>
  engine::Task<Resources<T>> LoadResources(const std::vector<std::string>& names) {
    const engine::Task<Resources<T>> task;
    Runner().StartRoutine(LoadAll(task, names));
    return task;
  }
  // For a loading scene: afterwards these bundles are here, or those that hold these resources.
  virtual Routine GetBundleCacher(std::vector<std::string> bundleNames) { co_return; }
  virtual Routine GetResourceCacher(std::vector<std::string> resourceNames) { co_return; }

 protected:
  // Where a bundle holds it, and under which name; without one only the game's own data may have it.
  struct Place {
    std::shared_ptr<Assets> bundle;
    std::string name;
  };
  virtual Place FindPlace(const std::string& path) { return {}; }  // in those that are here
  virtual engine::Task<Place> FetchPlace(const std::string& path) { return engine::Task<Place>::Resolved(); }
  virtual Component& Runner() = 0;

 private:
  template <class T>
  std::shared_ptr<T> Pick(const Place& place, const std::string& path, Cascade cascade) {
    const World& world = Runner().GetWorld();
    std::shared_ptr<T> found = place.bundle ? place.bundle->Find<T>(place.name) : nullptr;
    if (!found && cascade == Cascade::Yes) found = FindFrameworkResource<T>(world, path);
    if (!found) found = world.assets->Find<T>(path);
    if (!found) CoreLogger::LogWarning("EngineResourceManager", "resource {0} not found in framework paths!", path);
    return found;
  }
  template <class T>
  Routine Load(engine::Task<std::shared_ptr<T>> task, std::string name) {
    const Place place = co_await FetchPlace(name);
    co_await engine::NextFrame{};
    task.Resolve(Pick<T>(place, name, Cascade::No));
  }
  template <class T>
  Routine LoadAll(engine::Task<Resources<T>> task, std::vector<std::string> names) {
    Resources<T> resources;
    for (const std::string& name : names) resources[name] = co_await LoadResource<T>(name);
    task.Resolve(std::move(resources));
  }
};

class EngineAssetManager : public IAssetManager {
 public:
  explicit EngineAssetManager(GameApplication& kernel) : _owner(kernel) {}

 private:
  Component& Runner() override { return _owner; }

  GameApplication& _owner;
};

// The kernel's, or before that has one the game's own data.
inline std::shared_ptr<IAssetManager> AssetManagerOf(GameApplication& kernel) {
  auto served = kernel.Services().Get<IAssetManager>();
  return served ? served : std::make_shared<EngineAssetManager>(kernel);
}

}  // namespace framework
