// Resources that a server hands out in bundles. A catalogue says which bundle holds what; whatever is in none, or
// cannot be had, comes from the game's own data. On any object: the kernel's template of a game that has such servers.
//
//   engine::Task<std::shared_ptr<Sprite>> banner = resources->LoadResource<Sprite>("art/events/spring");
//
// A bundle is an SQLite file with a table files(path, data), which lie as they do in the game's data.
#pragma once

#include "engine/assets/Assets.h"
#include "engine/frame/Task.h"
#include "engine/frame/World.h"
#include "framework/data/DataElement.h"
#include "framework/kernel/RemoteLog.h"

namespace framework {

class BundleManager : public Component {
 public:
  using Bundle = std::shared_ptr<engine::Assets>;

  int memoryCachedBundles = 3;      // one more may be there; then the one that is asked for least goes
  bool maintainBundleCache = true;  // what was downloaded serves the next run, too
  ServerAddress bundleServerAddress{.port = 8080};
  FIELDS(BundleManager, memoryCachedBundles, maintainBundleCache, bundleServerAddress)

  engine::Task<Bundle> GetBundle(const std::string& bundleName, int version);  // null when it cannot be had
  Bundle FindBundle(const std::string& bundleName, int version);               // null when it is not here
  std::string GetBundleUrl(const std::string& bundleName) const;
  Routine GetBundleCacher(std::vector<std::string> bundleNames);  // for a loading scene: afterwards these are here

 protected:
  static std::string UrlOf(const ServerAddress& server);  // unencrypted on this machine only

 private:
  struct LoadedBundle {
    Bundle bundle;
    int version = 0;
    double initialRequest = 0;
    int numRequests = 1;
  };
  Routine DownloadAndCache(engine::Task<Bundle> task, std::string bundleName, int version);
  Bundle Open(const std::filesystem::path& folder) const;
  void CollectGarbage();

  engine::OrderedMap<std::string, LoadedBundle> _bundles;
};

class AssetManager : public BundleManager {
 public:
  template <class T>
  using Resources = engine::OrderedMap<std::string, std::shared_ptr<T>>;

  ServerAddress assetServerAddress{.port = 8000};
  FIELDS_AFTER(BundleManager, AssetManager, assetServerAddress)

  bool CatalogReady() const { return isReady_; }  // also when there is none to be had
  std::string GetBundleName(const std::string& assetPath) const { return EntryOf(assetPath).bundle; }
  std::string GetAssetName(const std::string& assetPath) const { return EntryOf(assetPath).name; }

  // At once, from a bundle that is here or the game's own data; null when there is none.
  template <class T>
  std::shared_ptr<T> GetResource(const std::string& path) {
    const Bundle bundle = FindBundle(GetBundleName(path), 0);
    return Pick<T>(bundle, path);
  }
  template <class T>
  engine::Task<std::shared_ptr<T>> LoadResource(const std::string& path) {
    const engine::Task<std::shared_ptr<T>> task;
    StartRoutine(Load(task, path));
    return task;
  }
  // By their names; those that were not found are null.
  template <class T>
  engine::Task<Resources<T>> LoadResources(const std::vector<std::string>& names) {
    const engine::Task<Resources<T>> task;
    StartRoutine(LoadAll(task, names));
    return task;
  }
  Routine GetResourceCacher(std::vector<std::string> resourceNames);  // the bundles that hold them

 protected:
  void OnStart() override { StartRoutine(LoadCatalog()); }

 private:
  struct Entry {
    std::string name, bundle;
  };
  const Entry& EntryOf(const std::string& assetPath) const;
  Routine LoadCatalog();
  void ReadCatalog(const DataElement& data);

  template <class T>
  std::shared_ptr<T> Pick(const Bundle& bundle, const std::string& path) const {
    std::shared_ptr<T> found = bundle ? bundle->Find<T>(GetAssetName(path)) : nullptr;
    return found ? found : GetWorld().assets->Find<T>(path);
  }
  template <class T>
  Routine Load(engine::Task<std::shared_ptr<T>> task, std::string path) {
    co_await engine::Until{[this] { return isReady_; }};
    const std::string bundleName = GetBundleName(path);
    Bundle bundle;
    if (!bundleName.empty()) bundle = co_await GetBundle(bundleName, 0);
    task.Resolve(Pick<T>(bundle, path));
  }
  template <class T>
  Routine LoadAll(engine::Task<Resources<T>> task, std::vector<std::string> names) {
    Resources<T> resources;
    for (const std::string& name : names) resources[name] = co_await LoadResource<T>(name);
    task.Resolve(std::move(resources));
  }

  bool isReady_ = false;
  engine::OrderedMap<std::string, Entry> _catalog;
};

}  // namespace framework
