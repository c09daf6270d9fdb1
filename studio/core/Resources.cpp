#include "studio/core/Resources.h"

#include <set>

#include "engine/animate/AnimatorController.h"
#include "engine/device/Log.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/frame/World.h"
#include "engine/object/Template.h"
#include "engine/ui/Picture.h"
#include "framework/kernel/GameApplication.h"

namespace studio {
namespace {

// What loading may take of each frame, so that the picture goes on.
class FrameShare {
 public:
  explicit FrameShare(const engine::Clock& clock) : clock_(clock) { Begin(); }
  void Begin() { begun_ = clock_.RealTime(); }
  bool IsOver() const { return clock_.RealTime() - begun_ > 0.006; }

 private:
  const engine::Clock& clock_;
  double begun_ = 0;
};

}  // namespace

ResourceManager& ResourceManager::Of(World& world) {
  Context* game = world.contexts.Find("game");
  if (const auto bound = game ? game->Get<ResourceManager>() : nullptr) return *bound;
  return framework::GameApplication::CreateOrGet(world).Object().GetOrAdd<ResourceManager>();
}

void ResourceManager::OnCreate() {
  AddType<engine::AnimatorController>();
  AddType<engine::Clip>();
  AddType<engine::Material>();
  AddType<engine::Sprite>();
  AddType<engine::Template>();
  AddType<engine::TextAsset>();
  AddType<engine::Texture>();
}

engine::Assets& ResourceManager::Assets() const {
  return *GetWorld().assets;
}

// ---------------------------------------------------------------- the configuration

bool ResourceManager::Init(std::string_view configJson) {
  resources_.clear();
  scenes_.clear();
  bundles_.Clear();
  auto config = engine::FromText<ConfigData>(configJson);
  if (!config) return false;
  std::set<std::string> locations;
  for (LocationData& location : config->LocationDatas) {
    if (!locations.insert(location.Id).second) {
      engine::Warn("ResourceManager: location [{}] duplicated !", location.Id);
      continue;
    }
    for (AssetBundleData& data : location.AssetBundleDatas) {
      if (bundles_.Has(data.Id)) {
        engine::Warn("ResourceManager: asset bundle [{}] duplicated !", data.Id);
        continue;
      }
      Bundle& bundle = bundles_[data.Id];
      bundle.data = std::move(data);
      bundle.location = location.Location;
      for (const ResourceData& resource : bundle.data.ResourceDatas)
        resources_.try_emplace({resource.Type, resource.Path}, &bundle);
      for (const SceneData& scene : bundle.data.SceneDatas) scenes_.try_emplace(scene.SceneName, &bundle);
    }
  }
  LinkDependencies();
  return true;
}

void ResourceManager::LinkDependencies() {
  const std::function<bool(const Bundle&, const Bundle&)> needs = [&](const Bundle& bundle, const Bundle& other) {
    return &bundle == &other ||
           std::ranges::any_of(bundle.dependencies, [&](const Bundle* below) { return needs(*below, other); });
  };
  for (auto& [id, bundle] : bundles_)
    for (const std::string& name : bundle.data.Dependencies) {
      Bundle* dependency = bundles_.Find(name);
      if (dependency && !needs(*dependency, bundle)) {
        bundle.dependencies.push_back(dependency);
      } else {
        engine::Warn("ResourceManager: asset bundle [{}] cannot depend on [{}], which {}", id, name,
                     dependency ? "needs it itself" : "is not configured");
      }
    }
}

// ---------------------------------------------------------------- assets and scenes

bool ResourceManager::MayLoad(const std::string& path, const std::string& type) const {
  const auto listed = resources_.find({type, path});
  if (listed == resources_.end() || listed->second->isLoaded) return true;
  engine::Warn("ResourceManager: {} cannot be loaded, because the asset bundle [{}] is not", path,
               listed->second->data.Id);
  return false;
}

void ResourceManager::LoadLater(std::function<void()> load) {
  waiting_.push_back(std::move(load));
  if (waiting_.size() == 1) StartRoutine(LoadWaiting());
}

Routine ResourceManager::LoadWaiting() {
  while (!waiting_.empty()) {
    co_await engine::NextFrame{};
    const FrameShare share(GetWorld().clock);
    do {
      World::Guard(waiting_.front());
      waiting_.pop_front();
    } while (!waiting_.empty() && !share.IsOver());
  }
}

bool ResourceManager::MayLoadScene(const std::string& name) const {
  const auto listed = scenes_.find(name);
  if (listed == scenes_.end() || listed->second->isLoaded) return true;
  engine::Warn("ResourceManager: scene {} cannot be loaded, because the asset bundle [{}] is not", name,
               listed->second->data.Id);
  return false;
}

std::optional<engine::SceneLoad> ResourceManager::LoadScene(const std::string& name, engine::SceneMode mode) {
  return MayLoadScene(name) ? std::optional(GetWorld().scenes.Load(name, mode)) : std::nullopt;
}

std::shared_ptr<LoadRequest> ResourceManager::LoadSceneAsync(const std::string& name, engine::SceneMode mode) {
  if (!MayLoadScene(name)) return nullptr;
  const auto request = std::make_shared<LoadRequest>();
  scene_ = request;
  StartRoutine(LoadInSteps(request, name, mode));
  return request;
}

// What the scene starts from takes most of the time.
std::vector<std::string> ResourceManager::TemplatesOf(const std::string& scene) const {
  std::vector<std::string> names;
  const std::function<void(const engine::Json&)> gather = [&](const engine::Json& object) {
    if (object["use"].IsText()) names.push_back(object["use"].AsText());
    for (const engine::Json& child : object["children"].Items()) gather(child);
  };
  try {
    gather(engine::Json::Parse(Assets().ReadFile("scenes/" + scene + ".json").value_or("{}")));
  } catch (const engine::Json::Fault&) {  // told when the scene is read
  }
  return names;
}

Routine ResourceManager::LoadInSteps(std::shared_ptr<LoadRequest> request, std::string scene, engine::SceneMode mode) {
  const std::vector<std::string> names = TemplatesOf(scene);
  std::vector<std::shared_ptr<engine::Template>> parts;  // held until the scene holds them
  FrameShare share(GetWorld().clock);
  for (const std::string& name : names) {
    parts.push_back(Assets().Find<engine::Template>(name));
    request->progress = 0.9f * static_cast<float>(parts.size()) / static_cast<float>(names.size());
    if (!share.IsOver()) continue;
    co_await engine::NextFrame{};
    if (request->isDone) co_return;
    share.Begin();
  }
  co_await GetWorld().scenes.Load(scene, mode);
  request->progress = 1;
  request->isDone = true;
}

// ---------------------------------------------------------------- bundles

ResourceManager::Bundle* ResourceManager::Find(const std::string& id) {
  Bundle* bundle = bundles_.Find(id);
  if (!bundle) engine::Warn("ResourceManager: assetBundle data [{}] NOT be configured.", id);
  return bundle;
}

std::vector<std::string> ResourceManager::GetAllAssetBundleIds() const {
  std::vector<std::string> ids;
  for (const auto& [id, bundle] : bundles_) ids.push_back(id);
  return ids;
}

std::shared_ptr<void> ResourceManager::LoadAsset(const ResourceData& resource) const {
  const auto loader = loaders_.find(resource.Type);
  return loader == loaders_.end() ? nullptr : loader->second(Assets(), resource.Path);
}

bool ResourceManager::LoadAssets(Bundle& bundle) const {
  // Nothing vouches yet for what a server would send, and this device has no on-demand resources.
  if (bundle.location != LocationType::Streaming) return false;
  for (const ResourceData& resource : bundle.data.ResourceDatas) {
    if (!loaders_.contains(resource.Type)) {
      engine::Warn("Asset bundle [{}]: nobody loads the type {} of {}", bundle.data.Id, resource.Type, resource.Path);
      continue;
    }
    bundle.assets.push_back(LoadAsset(resource));
    if (bundle.assets.back()) continue;
    engine::Error("Asset bundle [{}]: there is no {} {}", bundle.data.Id, resource.Type, resource.Path);
    bundle.assets.clear();
    return false;
  }
  return true;
}

bool ResourceManager::LoadAssetBundle(const std::string& id) {
  Bundle* bundle = Find(id);
  if (!bundle || bundle->isLoaded) return bundle != nullptr;
  for (const Bundle* dependency : bundle->dependencies) LoadAssetBundle(dependency->data.Id);
  bundle->isLoaded = LoadAssets(*bundle);
  if (!bundle->isLoaded) return false;
  bundle->references = 1;
  for (Bundle* dependency : bundle->dependencies)
    if (dependency->isLoaded) {
      ++dependency->references;
      bundle->held.push_back(dependency);
    }
  return true;
}

void ResourceManager::UnloadAssetBundle(const std::string& id) {
  Bundle* bundle = Find(id);
  if (!bundle || !bundle->isLoaded || --bundle->references > 0) return;
  bundle->isLoaded = false;
  bundle->assets.clear();
  for (const Bundle* dependency : std::exchange(bundle->held, {})) UnloadAssetBundle(dependency->data.Id);
}

std::shared_ptr<LoadRequest> ResourceManager::LoadAssetBundlesAsync(std::vector<std::string> ids) {
  auto request = std::make_shared<LoadRequest>();
  StartRoutine(LoadInTurn(request, std::move(ids)));
  return request;
}

Routine ResourceManager::LoadInTurn(std::shared_ptr<LoadRequest> request, std::vector<std::string> ids) {
  const float part = 1 / static_cast<float>(std::max<std::size_t>(ids.size(), 1));
  FrameShare share(GetWorld().clock);
  for (const std::string& id : ids) {
    const Bundle* bundle = bundles_.Find(id);
    const auto resources = bundle && !bundle->isLoaded ? bundle->data.ResourceDatas : std::vector<ResourceData>();
    std::vector<std::shared_ptr<void>> loaded;  // held until their bundle holds them
    for (const ResourceData& resource : resources) {
      loaded.push_back(LoadAsset(resource));
      request->progress += part / static_cast<float>(resources.size());
      if (!share.IsOver()) continue;
      co_await engine::NextFrame{};
      if (request->isDone) co_return;
      share.Begin();
    }
    if (!LoadAssetBundle(id)) request->error += fmt::format("{}: could not be loaded.\n", id);
  }
  request->progress = 1;
  request->isDone = true;
}

void ResourceManager::FindMissing(std::vector<std::string>& faults) const {
  for (const auto& [id, bundle] : bundles_)
    for (const ResourceData& resource : bundle.data.ResourceDatas)
      if (!LoadAsset(resource))
        faults.push_back(fmt::format("{}: the bundle {} lists a {} {}, which does not exist", configFile, id,
                                     resource.Type, resource.Path));
}

void PavoSprite::SetSprite(engine::Picture& image, const std::string& name, bool nativeSize) {
  const auto sprite = ResourceManager::Of(image.GetWorld()).Load<engine::Sprite>(name);
  if (!sprite) return engine::Error("{} : not sprite", name);
  image.sprite = sprite;
  if (nativeSize) image.FitToSprite();
}

}  // namespace studio
