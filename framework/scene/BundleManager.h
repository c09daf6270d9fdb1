// Resources that a server hands out in bundles. A catalogue says which bundle holds what; whatever is in none, or
// cannot be had, comes from the game's own data. On any object: the kernel's template of a game that has such servers.
//
//   engine::Task<std::shared_ptr<Sprite>> banner = resources->LoadResource<Sprite>("art/events/spring");
//
// A bundle is an SQLite file with a table files(path, data), which lie as they do in the game's data.
#pragma once

#include "framework/kernel/RemoteLog.h"
#include "framework/scene/AssetManager.h"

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
  void ClearCache(const std::filesystem::path& cache) const;
  void CollectGarbage();

  engine::OrderedMap<std::string, LoadedBundle> _bundles;
};

class AssetManager : public BundleManager, public IAssetManager {
 public:
  ServerAddress assetServerAddress{.port = 8000};
  FIELDS_AFTER(BundleManager, AssetManager, assetServerAddress)

  // The start waits for the catalogue, but not for ever.
  Routine InitService(ServiceResolver&) override { return WaitForCatalog(); }
  bool CatalogReady() const { return isReady_; }  // also when there is none to be had
  std::string GetBundleName(const std::string& assetPath) const { return EntryOf(assetPath).bundle; }
  std::string GetAssetName(const std::string& assetPath) const { return EntryOf(assetPath).name; }

  engine::Task<DataElement> LoadValue(const std::string& url);  // rejected when there is no answer, or no JSON
  Routine GetBundleCacher(std::vector<std::string> bundleNames) override;
  Routine GetResourceCacher(std::vector<std::string> resourceNames) override;

 protected:
  void OnStart() override { StartRoutine(LoadCatalog()); }

 private:
  struct Entry {
    std::string name, bundle;
  };
  const Entry& EntryOf(const std::string& assetPath) const;
  Routine WaitForCatalog() const;
  Routine LoadCatalog();
  Routine Ask(engine::Task<DataElement> task, std::string url);
  void ReadCatalog(const DataElement& data);

  Component& Runner() override { return *this; }
  Place FindPlace(const std::string& path) override { return {FindBundle(GetBundleName(path), 0), GetAssetName(path)}; }
  engine::Task<Place> FetchPlace(const std::string& path) override;
  Routine Fetch(engine::Task<Place> task, std::string path);

  bool isReady_ = false;
  engine::OrderedMap<std::string, Entry> _catalog;
};

}  // namespace framework
