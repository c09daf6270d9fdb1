// Who opens scenes by name. With a SceneManager on the kernel's template each switch is a task: the scene that is open
// plays its exits, the level is loaded, and everybody is told; one switch waits for the other. Without it the scene is
// simply loaded.
#pragma once

#include "engine/assets/Assets.h"
#include "engine/object/Template.h"
#include "framework/kernel/GameApplication.h"

namespace framework {

class SceneTransition;

class EngineSceneManager : public ISceneManager {
 public:
  explicit EngineSceneManager(GameApplication& kernel) : kernel_(kernel) {}
  using ISceneManager::SwitchScene;
  void SwitchScene(const std::string& newScene, Actions preloadActions) override;
  // The load begins at once and is never let in: whoever wants it gives the task a time-out.
  TaskPtr GetAdditiveLoader(const std::string& sceneName, Transition sceneTransition = {}) override;

 private:
  Routine Switch(std::string newScene, Actions preloadActions);

  GameApplication& kernel_;
};

class SceneLoaderTask;

class SceneManager : public Component, public ISceneManager {
 public:
  Transition defaultSceneTransition;                          // played with every switch
  engine::OrderedMap<std::string, std::string> sceneMapping;  // scenes that another one stands in for
  float sceneUnloadTimeout = 5;                               // real seconds that the exits of a scene may take
  bool asyncLoading = false;                                  // reads the level in one frame and lets it in later
  bool asyncPreloading = true;                                // false: preload actions end within the frame
  FIELDS(SceneManager, defaultSceneTransition, sceneMapping, sceneUnloadTimeout, asyncLoading, asyncPreloading)

  using ISceneManager::SwitchScene;
  void SwitchScene(const std::string& newScene, Actions preloadActions) override;
  // An ordinary switch that raises no SceneLoaded: this service does not load additively.
  TaskPtr GetAdditiveLoader(const std::string& sceneName, Transition sceneTransition = {}) override;
  std::string PendingLoad() const override;
  std::vector<TaskPtr> LoadActions() const override { return _loadActions; }
  void QueueLoadAction(TaskPtr action) { _loadActions.push_back(std::move(action)); }

 private:
  friend class SceneLoaderTask;
  void InjectTransition(ISceneController& into, const Transition& transition);
  void HookTransition(SceneTransition& transition);

  std::shared_ptr<SceneLoaderTask> _pendingLoad;
  std::vector<TaskPtr> _loadActions;
};

// One switch of the SceneManager.
class SceneLoaderTask : public CoroutineTask {
 public:
  SceneLoaderTask(SceneManager& manager, std::string sceneName, ISceneManager::Transition transition,
                  ISceneManager::Actions preloadActions);
  const std::string& SceneName() const { return _sceneName; }

 private:
  Routine Controller();
  Routine LeaveScene();
  Routine LoadLevel();

  SceneManager& _sceneManager;
  std::string _sceneName;
  ISceneManager::Transition _sceneTransition;
  ISceneManager::Actions _preloadActions;
};

}  // namespace framework
