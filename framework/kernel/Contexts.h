// The injected world. There are two contexts: "main" holds the framework, "game" all that is above it. Each layer says
// what it binds before the kernel starts:
//
//   world.contexts.AddBinder("main", BindData);   // void BindData(Context& main);
//
// and finds the kernel there as main.Get<GameApplication>(). When both contexts stand, StartSignal runs the start
// commands at the end of the frame.
#pragma once

#include "framework/kernel/Modules.h"
#include "framework/kernel/Signals.h"
#include "framework/kernel/Views.h"

namespace framework {

class ContextRoot : public Module {
 public:
  int Stage() const override { return 1; }
  void StartModule() override;
  void Terminate() override;

  // The object below the kernel for components that serve the whole game.
  SceneObject& GameRoot() const { return *gameRoot_; }

 private:
  void BuildContext(const char* name);
  Routine SendStartSignal();

  Ref<SceneObject> gameRoot_;
};

// Beside the SceneController of a scene: tells the injected world when that scene begins.
class SceneContextBridge : public MainView {
 protected:
  void OnStart() override;

 private:
  Inject<StartSceneSignal> startSceneSignal_;
  Connection started_;
};

// On which services that are no components run their routines: Inject<RoutineRunner> routines;
class RoutineRunner : public Component {};

}  // namespace framework
