#include "framework/scene/BundleManager.h"

#include "engine/animate/AnimateTypes.h"
#include "engine/data/Digest.h"
#include "engine/data/Sqlite.h"
#include "engine/device/Web.h"
#include "engine/draw/DrawTypes.h"
#include "engine/object/Template.h"
#include "framework/kernel/Logger.h"

namespace framework {

namespace fs = std::filesystem;

using CoreLogger::LogDebug;
using CoreLogger::LogWarning;

namespace {

constexpr auto logModule = "BundleManager";

// All of it or nothing.
void Unpack(const std::string& bytes, const fs::path& folder) {
  fs::path part = folder;
  part += ".part";
  fs::remove_all(part);
  const fs::path archive = part / "bundle.db";
  engine::WriteFile(archive, bytes);
  engine::Sqlite(archive, engine::Sqlite::Access::Read)
      .Query("SELECT path, data FROM files", {}, [&](const engine::Sqlite::Row& row) {
        const auto file = engine::Below(part / "files", row.Text(0));
        if (!file) throw std::runtime_error("it holds a file that lies elsewhere");
        engine::WriteFile(*file, row.Text(1));
      });
  fs::remove(archive);
  fs::rename(part, folder);
}

}  // namespace

// ---------------------------------------------------------------- bundles

std::string BundleManager::UrlOf(const ServerAddress& server) {
  const bool isHere = server.ip == "127.0.0.1" || server.ip == "localhost";
  return fmt::format("{}://{}:{}", isHere ? "http" : "https", server.ip, server.port);
}

std::string BundleManager::GetBundleUrl(const std::string& bundleName) const {
  return UrlOf(bundleServerAddress) + "/" + engine::EscapePath(bundleName) + ".bundle";
}

BundleManager::Bundle BundleManager::FindBundle(const std::string& bundleName, int version) {
  LoadedBundle* loaded = _bundles.Find(bundleName);
  if (!loaded || loaded->version != version) return nullptr;
  ++loaded->numRequests;
  return loaded->bundle;
}

engine::Task<BundleManager::Bundle> BundleManager::GetBundle(const std::string& bundleName, int version) {
  if (Bundle here = FindBundle(bundleName, version)) return engine::Task<Bundle>::Resolved(std::move(here));
  const engine::Task<Bundle> task;
  StartRoutine(DownloadAndCache(task, bundleName, version));
  return task;
}

Routine BundleManager::DownloadAndCache(engine::Task<Bundle> task, std::string bundleName, int version) {
  const std::string url = GetBundleUrl(bundleName);
  const fs::path cache = GetWorld().machine.paths.cache / "bundles";
  const fs::path folder = cache / engine::Digest().Add(url).Add(std::to_string(version)).Text();
  try {
    if (!maintainBundleCache) ClearCache(cache);
    std::shared_ptr<const engine::WebLoad> load;
    if (!fs::exists(folder)) {
      load = GetWorld().machine.web->Send({.address = url});
      co_await engine::Until{[load] { return load->done; }};
    }
    if (!fs::exists(folder)) {  // somebody else may have asked for it, too
      if (load->status != 200) throw std::runtime_error(fmt::format("{} {}", load->status, load->error));
      Unpack(load->body, folder);
    }
    if (!_bundles.Find(bundleName)) CollectGarbage();  // else the new version takes the place of the old one
    LogDebug(logModule, "caching version {0} of bundle {1}", version, bundleName);
    _bundles[bundleName] = {Open(folder / "files"), version, GetWorld().clock.Time()};
    task.Resolve(_bundles[bundleName].bundle);
  } catch (const std::exception& fault) {
    LogWarning(logModule, "unable to retrieve bundle {0}:{1}", url, fault.what());
    task.Resolve(nullptr);
  }
}

BundleManager::Bundle BundleManager::Open(const fs::path& folder) const {
  const auto bundle = std::make_shared<engine::Assets>(folder);
  engine::AddDrawLoaders(*bundle);
  engine::AddAnimateLoaders(*bundle);
  engine::AddTemplateLoader(*bundle, GetWorld());
  return bundle;
}

// Those that are loaded stay: they read their files when somebody asks for them.
void BundleManager::ClearCache(const fs::path& cache) const {
  std::error_code none;
  for (const auto& entry : fs::directory_iterator(cache, none))
    if (std::ranges::none_of(
            _bundles, [&](const auto& loaded) { return loaded.second.bundle->Folder().parent_path() == entry.path(); }))
      fs::remove_all(entry);
}

// Assets that somebody uses stay; only the bundle goes.
void BundleManager::CollectGarbage() {
  if (static_cast<int>(_bundles.Size()) <= memoryCachedBundles) return;
  const double now = GetWorld().clock.Time();
  const auto frequency = [now](const auto& entry) {
    return entry.second.numRequests / std::max(now - entry.second.initialRequest, 0.001);
  };
  const std::string least = std::ranges::min_element(_bundles, {}, frequency)->first;
  _bundles.Erase(least);
}

// ---------------------------------------------------------------- the catalogue

const AssetManager::Entry& AssetManager::EntryOf(const std::string& assetPath) const {
  static const Entry none;
  const Entry* entry = _catalog.Find(assetPath);
  return entry ? *entry : none;
}

Routine AssetManager::WaitForCatalog() const {
  co_await engine::Until{[this] { return isReady_; }};
}

Routine AssetManager::LoadCatalog() {
  try {
    ReadCatalog(co_await LoadValue(UrlOf(assetServerAddress) + "/api/assetcatalogs"));
  } catch (const std::exception&) {
    LogWarning(logModule, "response is not a json array - no catalog will be available");
    _catalog = {};
  }
  isReady_ = true;
}

engine::Task<DataElement> AssetManager::LoadValue(const std::string& url) {
  const engine::Task<DataElement> task;
  StartRoutine(Ask(task, url));
  return task;
}

Routine AssetManager::Ask(engine::Task<DataElement> task, std::string url) {
  constexpr auto longest = std::chrono::seconds(5);  // the player waits for the catalogue
  CoreLogger::LogInfo(logModule, "url {0} requested", url);
  const auto load = GetWorld().machine.web->Send({.address = url, .limit = longest});
  co_await engine::Until{[load] { return load->done; }};
  try {
    if (load->status != 200) throw std::runtime_error(fmt::format("{} {}", load->status, load->error));
    task.Resolve(DataElement::Parse(load->body));
  } catch (const std::exception& fault) {
    LogWarning(logModule, "failed to retrieve url - {0}", fault.what());
    task.Reject(fault.what());
  }
}

void AssetManager::ReadCatalog(const DataElement& data) {
  for (const DataElement& bundle : data[0]["assetbundle_set"].Elements())
    for (const DataElement& asset : bundle["asset_set"].Elements())
      _catalog[asset["path"].ToString()] = {asset["name"].ToString(), bundle["path"].ToString()};
}

// ---------------------------------------------------------------- resources

engine::Task<IAssetManager::Place> AssetManager::FetchPlace(const std::string& path) {
  const engine::Task<Place> task;
  StartRoutine(Fetch(task, path));
  return task;
}

Routine AssetManager::Fetch(engine::Task<Place> task, std::string path) {
  co_await WaitForCatalog();
  const std::string bundleName = GetBundleName(path);
  if (!bundleName.empty()) co_await GetBundle(bundleName, 0);
  task.Resolve(FindPlace(path));
}

Routine AssetManager::GetBundleCacher(std::vector<std::string> bundleNames) {
  for (const std::string& name : bundleNames)
    if (!name.empty()) co_await GetBundle(name, 0);
}

Routine AssetManager::GetResourceCacher(std::vector<std::string> resourceNames) {
  co_await WaitForCatalog();
  std::ranges::transform(resourceNames, resourceNames.begin(),
                         [this](const auto& name) { return GetBundleName(name); });
  co_await GetBundleCacher(std::move(resourceNames));
}

}  // namespace framework
