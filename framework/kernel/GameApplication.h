// The kernel: one object that lives for the whole run. It finds services and modules among its components and those
// below it, brings them up step by step without ever holding a frame, and then waits for the start commands to report
// that the injected world stands. Everybody else gets it injected.
#pragma once

#include <memory>
#include <string>

#include "framework/kernel/Dispatcher.h"
#include "framework/kernel/Modules.h"
#include "framework/kernel/Services.h"
#include "framework/kernel/Tasks.h"
#include "framework/scene/SceneServices.h"

namespace framework {

class GameApplication : public TaskFactory, public ISceneController {
 public:
  float initTimeout = 20;  // seconds after which a slow start is told in the log
  int targetFrameRate = 30;
  int actionsPerIteration = -1;  // of the dispatcher
  bool AllowSynchronousCreation = true;
  std::string synchronousCreationFallbackScene;  // loaded where it is not allowed
  FIELDS_AFTER(TaskFactory, GameApplication, initTimeout, targetFrameRate, actionsPerIteration,
               AllowSynchronousCreation, synchronousCreationFallbackScene)

  // The one of this world, made from the template "Quorin_Application" if there is none yet.
  static GameApplication& CreateOrGet(World& world);
  // The same with everything brought up within the call, for tools and tests: the contexts stand when it returns, and
  // the start commands follow in the next frame. Null when the game does not allow it.
  static GameApplication* CreateInstanceSync(World& world);
  // For whoever is not injected. Before the start is done it has little to offer, and says so in the log.
  static GameApplication* Instance(const World& world);

  // Brings everything up and ends when the game can begin; one that blocks does not wait for that, and nobody hears of
  // it. The start can run only once.
  Routine Init(bool block = false);
  float Progress() const;  // of the start, from 0 to 1
  bool HasStarted() const { return phase_ != Phase::Created; }
  bool IsReady() const { return phase_ == Phase::Ready || phase_ == Phase::Open; }
  Event<> InitDone;

  // Told by the last of the start commands.
  void SetContextServicesInitDone() { contextServicesInitDone_ = true; }
  // The start cannot go on: tells the player in the words of that key, and ends the game. Once a scene has opened it is
  // no start any more.
  void FailStart(const std::string& why, std::string_view text = "txt_start_failed");
  void TryStep(const std::function<void()>& step);  // a part of the start, which fails with it

  ServiceResolver& Services() { return services_; }
  ModuleContainer& Modules() { return modules_; }
  Dispatcher dispatcher;
  SceneObject& SceneRoot() override { return Object(); }  // it answers for scenes without a controller

  // What happens to the application.
  Event<> GainedFocus, LostFocus, Paused, Quit;
  Event<float> Resumed;  // real seconds it was paused
  Event<const std::string&> LevelLoaded;

 protected:
  void OnCreate() override;
  void OnUpdate(float seconds) override;
  void OnDestroy() override;
  void OnFree() override;
  void OnFocus(bool focused) override;
  void OnPause(bool paused) override;
  void OnQuit() override;
  void OnSceneLoaded(std::string_view name) override;

 private:
  void QueueStart(TaskQueue& queue, bool block);
  template <class Service, class Fallback = Service>
  void QueueService(TaskQueue& queue, bool block);
  template <class Service>
  Routine FindService(bool block);
  void QueueModules(TaskQueue& queue, int fromStage, int toStage, bool block);
  Routine InitModules(int fromStage, int toStage, bool block);

  enum class Phase { Created, Starting, Queued, Ready, Open, Failed } phase_ = Phase::Created;
  ServiceResolver services_{*this};
  ModuleContainer modules_{*this};
  std::vector<TaskPtr> startTasks_;
  bool contextServicesInitDone_ = false;
  double pauseStart_ = 0;
  Connection missingScenes_;
};

}  // namespace framework
