// On the root of a scene that takes part in the framework's switches: it begins when all its entries are done, and
// plays its exits before it goes.
#pragma once

#include "engine/data/OrderedMap.h"
#include "framework/kernel/BackButton.h"
#include "framework/kernel/Tasks.h"
#include "framework/scene/SceneServices.h"

namespace framework {

// Templates that a scene has ready. Null when it has none of that name.
class IResourceLibrary {
 public:
  virtual ~IResourceLibrary() = default;
  virtual std::shared_ptr<engine::Template> GetResource(const std::string& name) const = 0;
};

class SceneController : public TaskFactory,
                        public ISceneController,
                        public IResourceLibrary,
                        public IBackButtonListener {
 public:
  bool handleBackButton = true;  // the back key leaves the game
  std::string sceneName;         // if not that of the level
  FIELDS_AFTER(TaskFactory, SceneController, handleBackButton, sceneName)

  // The newest one; without one the kernel answers.
  static ISceneController& Current(const World& world);

  Event<> SceneStarted;
  bool ReadyToRun() const { return phase_ >= Phase::Running; }

  bool AddEntry(ISceneEntry& entry);  // besides those in the scene's tree; false: too late
  std::string SceneName() const override;
  SceneObject& SceneRoot() override { return Object(); }
  bool AddExit(ISceneExit& exit) override;
  void PrepareToUnload() override;
  bool ReadyToUnload() const override { return phase_ == Phase::Left; }
  void OnSceneClosing() override;
  std::shared_ptr<engine::Template> GetResource(const std::string& name) const override;  // of what its entries have
  bool HandleBackButtonPress() override;

 protected:
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  Routine Init();
  Routine Terminate();
  IBackButtonService* BackButton() const;

  enum class Phase { Created, Entering, Running, Leaving, Left } phase_ = Phase::Created;
  bool isCurrent_ = false, listens_ = false;
  std::vector<Ref<ISceneEntry>> _pendingEntries;
  std::vector<Ref<ISceneExit>> _pendingExits;
};

class SceneEntry : public Component, public ISceneEntry {
 public:
  bool Done() const override { return _done; }

 protected:
  bool _done = false;  // set by who derives
};

// Reads templates ahead, one a frame: the scene begins when all are there, and finds them through its controller.
class AssetPreloader : public SceneEntry, public IResourceLibrary {
 public:
  std::vector<std::string> resourceNames;
  FIELDS(AssetPreloader, resourceNames)

  std::shared_ptr<engine::Template> GetResource(const std::string& name) const override;

 protected:
  void OnStart() override { StartRoutine(Load()); }

 private:
  Routine Load();

  engine::OrderedMap<std::string, std::shared_ptr<engine::Template>> _resources;
};

class SceneExit : public Component, public ISceneExit {
 public:
  Routine ExitSequence() override;

 protected:
  virtual void OnActivate() {}
  bool _done = false;  // set by who derives
};

}  // namespace framework
