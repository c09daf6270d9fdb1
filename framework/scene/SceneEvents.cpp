#include "framework/scene/SceneEvents.h"

#include "engine/assets/Assets.h"
#include "engine/frame/World.h"
#include "engine/object/Template.h"
#include "framework/kernel/GameApplication.h"
#include "framework/scene/Modality.h"

namespace framework {

void SceneManagerEvents::PostConstruct() {
  engine::Log("SceneManagerEvents: Init");
  crashToolsTemplate_ = kernel_->GetWorld().assets->Find<engine::Template>("Debug/OnSceneUnloadCrashToolsImpl");
  kernel_->Services().Get<ISceneManager>()->SceneLoaded.Once(kernel_.Get(), [this](const std::string& name) {
    crashTools->AddBreadCrumb("On FIRST scene loaded: " + name);
    firstSceneLoadedSignal->Dispatch(name);
  });
  connections_.push_back(kernel_->LevelLoaded.Connect([this](const std::string& name) { OnLevelLoaded(name); }));
  connections_.push_back(kernel_->Paused.Connect([this] { gamePausedSignal->Dispatch(); }));
  connections_.push_back(kernel_->Quit.Connect([this] { gameQuitSignal->Dispatch(); }));
}

void SceneManagerEvents::OnLevelLoaded(const std::string& name) {
  crashTools->AddBreadCrumb("On scene loaded: " + name);
  sceneLoadedSignal->Dispatch(name);
  if (crashToolsTemplate_) crashToolsTemplate_->Instantiate(nullptr);
}

void BindScenes(Context& main) {
  main.BindShared<ModalOpenedSignal, ModalClosedSignal, SceneManagerEvents>();
}

}  // namespace framework
