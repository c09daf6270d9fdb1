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
#include "framework/kernel/RemoteLog.h"
#include "framework/kernel/Settings.h"
#include "framework/kernel/SplashScreen.h"
#include "framework/online/AdPanel.h"
#include "framework/online/Online.h"
#include "framework/online/PluginServices.h"
#include "framework/online/economy/Economy.h"
#include "framework/scene/BundleManager.h"
#include "framework/scene/DevicePanels.h"
#include "framework/scene/ProxyScene.h"
#include "framework/scene/SceneEvents.h"
#include "framework/scene/SceneManager.h"
#include "framework/scene/SettingToggles.h"
#include "framework/scene/Transitions.h"
#include "framework/sync/GameConnector.h"
#include "framework/sync/Sync.h"
#include "framework/util/DebugPanel.h"
#include "framework/util/LoadingConsole.h"
#include "framework/util/SceneCamera.h"
#include "framework/util/TestSuites.h"
#include "framework/util/ViewLists.h"

namespace framework {

namespace {

void AddSceneTypes(engine::ComponentTypes& types) {
  types.Add<AssetManager, AssetPreloader, ObjectHider, ResourcesLoader, SceneController, SceneLoader, SceneManager,
            SceneFadeOutIn, SceneCrossfade, ShaderSceneTransition, ModalsCanvas, ModalityManager, AppModalView,
            PopupView, AnimatorModalView, BaseModalView, GameModalView, InnerPopUpOpenClose, DevicePanels,
            GeneralDialogService, UiGeneralDialog, GameUIAlertViewContentAdjuster>();
}

}  // namespace

void AddFramework(engine::World& world) {
  AddSceneTypes(world.types);
  world.types.Add<GameApplication, AdPanel, ContextRoot, DebugButton, DebugPanel, DevelopersOnly, FpsCounterTxt,
                  GameConnector, GameDbInitializer, SoundToggleButtonView, MusicToggleButtonView,
                  VibrationToggleButtonView, GameInitializer, OpenSettingsButtonView, OnSceneUnloadCrashTools,
                  SceneContextBridge, ServerLoggerProvider, ShaderProcessor, SplashScreen, TaskQueue>();
  world.types.Add<CameraMovementData, DebugLoadingView, GestureController, GoToggle, SceneCamera, ViewToggle>();
  AddOnlineTypes(world);
  AddTestSuiteTypes(world.types);
  AddEconomyTypes(world.types);
  if (world.assets) {
    engine::AddRecordLoader<FenroSettingsData>(*world.assets);
    engine::AddRecordLoader<SoundMapping>(*world.assets);
  }

  // In this order their bindings are made.
  world.contexts.AddBinder("main", BindKernel);
  world.contexts.AddBinder("main", BindData);
  world.contexts.AddBinder("main", BindScenes);
  world.contexts.AddBinder("main", BindSound);
  world.contexts.AddBinder("main", BindSync);
  world.contexts.AddBinder("main", BindOnline);
  world.contexts.AddBinder("game", BindPluginServices);
}

}  // namespace framework
