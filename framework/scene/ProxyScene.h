// A small scene between two others that prepares the second one: it hides what would disturb, runs its load actions one
// after the other, and then switches to the real scene.
//
//   {"name": "Loading", "components": {"SceneLoader": {"realScene": "Runway", "minimumTime": 1},
//                                      "ResourcesLoader": {"resources": ["role/Heroine"]}}}
#pragma once

#include "engine/object/Template.h"
#include "framework/scene/AssetManager.h"

namespace framework {

// Hides objects from its start on, and shows them again when it goes, if it is told to.
class ObjectHider : public Component {
 public:
  std::vector<std::string> deactivateByName, deactivateByTag;  // names or paths; what is not there is skipped
  bool deactivate = true, reactivate = false;
  FIELDS(ObjectHider, deactivateByName, deactivateByTag, deactivate, reactivate)

  void Deactivate();
  void Reactivate();

 protected:
  void OnStart() override { Deactivate(); }
  void OnDestroy() override { Reactivate(); }

 private:
  std::vector<Ref<SceneObject>> GetDeactivations() const;

  std::vector<Ref<SceneObject>> _deactivations;
};

// On the loader's object or below it.
class ISceneLoadAction {
 public:
  virtual ~ISceneLoadAction() = default;
  virtual Routine Action() = 0;
  virtual std::string Name() const = 0;
};

class SceneLoader : public ObjectHider {
 public:
  std::string realScene;
  float minimumTime = 0;   // real seconds between the last action and the load
  float loadTimeout = 10;  // seconds
  ISceneManager::Transition sceneTransition;
  FIELDS_AFTER(ObjectHider, SceneLoader, realScene, minimumTime, loadTimeout, sceneTransition)

  float Progress() const { return _progress; }  // 0 to 1, a step for each action and one for the scene

 protected:
  void OnStart() override { StartRoutine(Load()); }

 private:
  Routine Load();

  float _progress = 0;
};

// Reads templates ahead, one a frame, so that the scene finds them at once; before that bundles, where a server has
// any.
class ResourcesLoader : public Component, public ISceneLoadAction {
 public:
  std::vector<std::string> bundles, resources;
  FIELDS(ResourcesLoader, bundles, resources)

  Routine Action() override;
  std::string Name() const override { return Object().Name(); }

 private:
  IAssetManager::Resources<engine::Template> loaded_;  // kept until the loading scene goes
};

}  // namespace framework
