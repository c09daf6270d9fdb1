// The commands that turn a freshly built world into a running game, one after the other, and small ones that answer
// later signals.
#pragma once

#include "framework/data/StateModels.h"
#include "framework/kernel/AppInfo.h"
#include "framework/kernel/BackButton.h"
#include "framework/kernel/KernelServices.h"
#include "framework/kernel/Settings.h"
#include "framework/kernel/Signals.h"
#include "framework/kernel/Views.h"
#include "framework/scene/Modality.h"
#include "framework/scene/SceneEvents.h"

namespace framework {

// Counts the launch, brings the back key and the notifications to life and waits for the player's data.
class InitCommand : public GameCommand<> {
 public:
  void Execute() override;

 private:
  void CountLaunch();
  void AddDebugCanvas();
  void AddBackButton();
  void Finish();

  Inject<GameApplication> kernel_;
  Inject<QVPreferences> preferences_;
  Inject<ISyncService> sync_;
  Inject<ISocialNetworkService> socialNetwork_;
  Inject<INotificationService> notifications_;
  Inject<InitDoneSignal> initDoneSignal_;
  Inject<SceneManagerEvents> sceneEvents_;  // listens from here on
};

class InitDoneCommand : public engine::Command<> {
 public:
  void Execute() override;

 private:
  Inject<GameApplication> kernel_;
};

// Hands over to the layer above: the template "PavoMainController" is its main controller.
class StartCommand : public engine::Command<> {
 public:
  void Execute() override;

 private:
  Inject<GameApplication> kernel_;
  Inject<GameStateModel> gameStateModel_;
};

class StartSceneCommand : public engine::Command<const std::string&> {
 public:
  void Execute(const std::string& sceneName) override { gameStateModel_->StartScene(sceneName); }

 private:
  Inject<GameStateModel> gameStateModel_;
};

// Shows the settings over whatever popup is there.
class OpenSettingCommand : public engine::Command<> {
 public:
  void Execute() override;

 private:
  Inject<IModalityManager> modalityManager_;
};

class FirstSceneLoadedCommand : public GameCommand<const std::string&> {
 public:
  void Execute(const std::string& sceneName) override;

 private:
  Inject<GameApplication> kernel_;
  Inject<IAnalyticsService> analytics_;
  Inject<IAppInfo> appInfo_;
};

}  // namespace framework
