#include "framework/Framework.h"

#include "engine/assets/RecordAsset.h"
#include "engine/device/Device.h"
#include "engine/frame/World.h"
#include "engine/object/Template.h"
#include "framework/data/Data.h"
#include "framework/kernel/BackButton.h"
#include "framework/kernel/Contexts.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/GameInitializer.h"
#include "framework/kernel/MainContext.h"
#include "framework/kernel/Settings.h"
#include "framework/kernel/SplashScreen.h"
#include "framework/online/AdPanel.h"
#include "framework/online/Online.h"
#include "framework/online/PluginServices.h"
#include "framework/scene/DevicePanels.h"
#include "framework/scene/SceneEvents.h"
#include "framework/scene/SceneManager.h"
#include "framework/scene/SettingToggles.h"
#include "framework/scene/Transitions.h"
#include "framework/util/DebugPanel.h"

namespace framework {

namespace {

void AddSceneTypes(engine::ComponentTypes& types) {
  types.Add<SceneController>("SceneController");
  types.Add<SceneManager>("SceneManager");
  types.Add<SceneFadeOutIn>("SceneFadeOutIn");
  types.Add<SceneCrossfade>("SceneCrossfade");
  types.Add<ShaderSceneTransition>("ShaderSceneTransition");
  types.Add<ModalsCanvas>("ModalsCanvas");
  types.Add<ModalityManager>("ModalityManager");
  types.Add<AppModalView>("AppModalView");
  types.Add<PopupView>("PopupView");
  types.Add<AnimatorModalView>("AnimatorModalView");
  types.Add<BaseModalView>("BaseModalView");
  types.Add<GameModalView>("GameModalView");
  types.Add<InnerPopUpOpenClose>("InnerPopUpOpenClose");
  types.Add<DevicePanels>("DevicePanels");
  types.Add<GeneralDialogService>("GeneralDialogService");
  types.Add<UiGeneralDialog>("UiGeneralDialog");
  types.Add<GameUIAlertViewContentAdjuster>("GameUIAlertViewContentAdjuster");
}

}  // namespace

void AddFramework(engine::World& world) {
  AddSceneTypes(world.types);
  world.types.Add<GameApplication>("GameApplication");
  world.types.Add<AdPanel>("AdPanel");
  world.types.Add<ContextRoot>("ContextRoot");
  world.types.Add<DebugButton>("DebugButton");
  world.types.Add<DebugPanel>("DebugPanel");
  world.types.Add<FpsCounterTxt>("FpsCounterTxt");
  world.types.Add<GameDbInitializer>("GameDbInitializer");
  world.types.Add<SoundToggleButtonView>("SoundToggleButtonView");
  world.types.Add<MusicToggleButtonView>("MusicToggleButtonView");
  world.types.Add<VibrationToggleButtonView>("VibrationToggleButtonView");
  world.types.Add<GameInitializer>("GameInitializer");
  world.types.Add<OpenSettingsButtonView>("OpenSettingsButtonView");
  world.types.Add<OnSceneUnloadCrashTools>("OnSceneUnloadCrashTools");
  world.types.Add<SceneContextBridge>("SceneContextBridge");
  world.types.Add<ShaderProcessor>("ShaderProcessor");
  world.types.Add<SplashScreen>("SplashScreen");
  world.types.Add<TaskQueue>("TaskQueue");
  if (world.assets) {
    engine::AddRecordLoader<FenroSettingsData>(*world.assets);
    engine::AddRecordLoader<SoundMapping>(*world.assets);
  }

  // In this order their bindings are made.
  world.contexts.AddBinder("main", BindKernel);
  world.contexts.AddBinder("main", BindData);
  world.contexts.AddBinder("main", BindScenes);
  world.contexts.AddBinder("main", BindSound);
  world.contexts.AddBinder("main", BindOnline);
  world.contexts.AddBinder("game", BindPluginServices);
}

}  // namespace framework
