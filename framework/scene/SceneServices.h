// What the framework's scenes are driven through: the service that switches them, the controller that a scene may have,
// and the steps by which a scene enters and leaves.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/kernel/Services.h"

namespace engine {
class Template;
}

namespace framework {

// Switches to a scene by name. The game's own scenes are switched by the studio's sequence; this service opens the
// first one.
class ISceneManager : public IService {
 public:
  using Actions = std::vector<engine::RoutineFactory>;
  using Transition = std::shared_ptr<engine::Template>;  // an object with a SceneTransition

  void SwitchScene(const std::string& newScene) { SwitchScene(newScene, {}); }
  virtual void SwitchScene(const std::string& newScene, Actions preloadActions) {}  // they run one after the other

  // The load of a scene as a task that nobody has started yet.
  virtual TaskPtr GetAdditiveLoader(const std::string& sceneName, Transition sceneTransition = {}) { return nullptr; }
  virtual std::string PendingLoad() const { return {}; }  // the scene that is on its way, or nothing
  // Tasks that belong to a load, for whoever looks after them: the service itself starts none.
  virtual std::vector<TaskPtr> LoadActions() const { return {}; }

  // Each with the name of a scene; those of transitions with that of the scene that is open.
  Event<const std::string&> SceneRequested, SceneLoadStarted, SceneLoaded;
  Event<const std::string&> TransitionOutStarted, TransitionOutEnded, TransitionInStarted, TransitionInEnded;
};

// Something that a scene waits for before it begins.
class ISceneEntry {
 public:
  virtual ~ISceneEntry() = default;
  virtual bool Done() const = 0;
};

// Something that a scene plays before it goes.
class ISceneExit {
 public:
  virtual ~ISceneExit() = default;
  virtual Routine ExitSequence() = 0;
};

// Who answers for the scene that is open. These are the answers of a scene that has no controller.
class ISceneController {
 public:
  virtual ~ISceneController() = default;
  virtual std::string SceneName() const { return "<Unknown>"; }
  virtual SceneObject& SceneRoot() = 0;
  virtual bool AddExit(ISceneExit& exit) { return false; }  // false: too late
  virtual void PrepareToUnload() {}
  virtual bool ReadyToUnload() const { return true; }
  virtual void OnSceneClosing() {}
};

}  // namespace framework
