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
  constexpr double share = 0.006;  // seconds of each frame
  const auto& clock = GetWorld().clock;
  while (!waiting_.empty()) {
    co_await engine::NextFrame{};
    const double begun = clock.RealTime();
    do {
      World::Guard(waiting_.front());
      waiting_.pop_front();
    } while (!waiting_.empty() && clock.RealTime() - begun < share);
  }
}

std::optional<engine::SceneLoad> ResourceManager::LoadScene(const std::string& name, engine::SceneMode mode) {
  const auto listed = scenes_.find(name);
  if (listed == scenes_.end() || listed->second->isLoaded) return GetWorld().scenes.Load(name, mode);
  engine::Warn("ResourceManager: scene {} cannot be loaded, because the asset bundle [{}] is not", name,
               listed->second->data.Id);
  return std::nullopt;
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

bool ResourceManager::IsAssetBundleLoaded(const std::string& id) const {
  const Bundle* bundle = bundles_.Find(id);
  return bundle && bundle->isLoaded;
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

std::shared_ptr<const LoadRequest> ResourceManager::LoadAssetBundlesAsync(std::vector<std::string> ids) {
  auto request = std::make_shared<LoadRequest>();
  StartRoutine(LoadInTurn(request, std::move(ids)));
  return request;
}

Routine ResourceManager::LoadInTurn(std::shared_ptr<LoadRequest> request, std::vector<std::string> ids) {
  const float share = 1 / static_cast<float>(std::max<std::size_t>(ids.size(), 1));
  for (const std::string& id : ids) {
    const Bundle* bundle = bundles_.Find(id);
    const auto resources = bundle && !bundle->isLoaded ? bundle->data.ResourceDatas : std::vector<ResourceData>();
    std::vector<std::shared_ptr<void>> loaded;  // held until their bundle holds them
    for (const ResourceData& resource : resources) {
      loaded.push_back(LoadAsset(resource));
      request->progress += share / static_cast<float>(resources.size());
      co_await engine::NextFrame{};
    }
    if (!LoadAssetBundle(id)) request->error += fmt::format("{}: could not be loaded.\n", id);
  }
  request->progress = 1;
  request->isDone = true;
}

void PavoSprite::SetSprite(engine::Picture& image, const std::string& name, bool nativeSize) {
  const auto sprite = ResourceManager::Of(image.GetWorld()).Load<engine::Sprite>(name);
  if (!sprite) return engine::Error("{} : not sprite", name);
  image.sprite = sprite;
  if (nativeSize) image.FitToSprite();
}

}  // namespace studio
