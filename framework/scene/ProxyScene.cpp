#include "framework/scene/ProxyScene.h"

#include "engine/frame/World.h"
#include "framework/kernel/Logger.h"
#include "framework/scene/SceneManager.h"
#include "framework/scene/Stopwatch.h"
#include "framework/util/TreeTools.h"

namespace framework {

using CoreLogger::LogDebug;
using CoreLogger::LogError;
using CoreLogger::LogInfo;

namespace {

constexpr auto logModule = LoggerModules::SceneManager;

}  // namespace

std::vector<Ref<SceneObject>> ObjectHider::GetDeactivations() const {
  std::vector<Ref<SceneObject>> found;
  for (const std::string& name : deactivateByName)
    if (SceneObject* object = GetWorld().FindNamed(name)) found.emplace_back(object);
  for (const std::string& tag : deactivateByTag)
    for (const auto& root : GetWorld().Roots())
      Visit(*root, [&](SceneObject& object) {
        if (object.Tag() == tag && object.IsActive()) found.emplace_back(object);
        return true;
      });
  return found;
}

void ObjectHider::Deactivate() {
  if (!deactivate) return;
  _deactivations = GetDeactivations();
  for (const Ref<SceneObject>& object : _deactivations) {
    LogInfo(logModule, "SceneLoader deactivating {0}", object->Name());
    object->SetActive(false);
  }
}

void ObjectHider::Reactivate() {
  if (!reactivate) return;
  for (const Ref<SceneObject>& object : _deactivations) {
    if (!object) continue;  // it went with its scene
    LogInfo(logModule, "SceneLoader reactivating {0}", object->Name());
    object->SetActive(true);
  }
}

Routine SceneLoader::Load() {
  reactivate = true;
  Deactivate();
  const auto found = Object().FindAll<ISceneLoadAction>();
  const std::vector<Ref<ISceneLoadAction>> actions(found.begin(), found.end());
  const float total = static_cast<float>(actions.size()) + 1;
  LogDebug(logModule, "SceneLoader beginning {0} actions...", actions.size());
  float done = 0;
  for (const auto& action : actions) {
    const Stopwatch watch(GetWorld().clock);
    const std::string name = action ? action->Name() : "that has gone";
    try {
      if (action) co_await action->Action();
    } catch (const std::exception& fault) {  // the scene can do without
      LogError(logModule, "load action {0} has failed: {1}", name, fault.what());
    }
    LogInfo(logModule, "performed load action {0} in {1} seconds and {2} frames", name, watch.Seconds(),
            watch.Frames());
    _progress = ++done / total;
  }
  co_await engine::RealSeconds{minimumTime};

  auto& kernel = *GameApplication::Instance(GetWorld());
  const TaskPtr loader = kernel.Services().Get<ISceneManager>()->GetAdditiveLoader(realScene, sceneTransition);
  loader->Start(
      this,
      [this](TaskEnding ending) {
        if (!IsOk(ending)) LogError(logModule, "failed to load scene {0}!", realScene);
        _progress = 1;
        Reactivate();
      },
      loadTimeout);
  const auto scene = std::dynamic_pointer_cast<const ISceneLoaderTask>(loader);
  for (; scene && !scene->IsOver(); co_await engine::NextFrame{}) _progress = (scene->Progress() + done) / total;
}

Routine ResourcesLoader::Action() {
  const auto assets = AssetManagerOf(*GameApplication::Instance(GetWorld()));
  co_await assets->GetBundleCacher(bundles);
  co_await assets->GetResourceCacher(resources);
  loaded_ = co_await assets->LoadResources<engine::Template>(resources);
}

}  // namespace framework
