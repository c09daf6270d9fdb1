// Passes on what happens to scenes and to the application as signals, and leaves a trail for crash reports.
#pragma once

#include "framework/kernel/Signals.h"
#include "framework/online/Publishing.h"

namespace engine {
class Template;
}

namespace framework {

class SceneManagerEvents {
 public:
  void PostConstruct();

 private:
  void OnLevelLoaded(const std::string& name);

  Inject<SceneLoadedSignal> sceneLoadedSignal;
  Inject<FirstSceneLoadedSignal> firstSceneLoadedSignal;
  Inject<GamePausedSignal> gamePausedSignal;
  Inject<GameQuitSignal> gameQuitSignal;
  Inject<ICrashTools> crashTools;
  Inject<GameApplication> kernel_;
  std::shared_ptr<engine::Template> crashToolsTemplate_;  // stands in every scene, if there is one
  std::vector<Connection> connections_;
};

void BindScenes(Context& main);

}  // namespace framework
