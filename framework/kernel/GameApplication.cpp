#include "framework/kernel/GameApplication.h"

#include <limits>

#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/device/PlayerText.h"
#include "engine/frame/World.h"
#include "engine/object/Template.h"
#include "framework/kernel/BackButton.h"
#include "framework/kernel/Contexts.h"
#include "framework/kernel/Logger.h"
#include "framework/kernel/Resources.h"
#include "framework/kernel/Settings.h"
#include "framework/online/live/Realtime.h"
#include "framework/online/publishing/Notifications.h"
#include "framework/scene/AssetManager.h"
#include "framework/scene/GeneralDialog.h"
#include "framework/scene/SceneManager.h"

namespace framework {

using CoreLogger::LogDebug;
using CoreLogger::LogError;
using CoreLogger::LogInfo;
using CoreLogger::LogWarning;

namespace {

constexpr auto logModule = LoggerModules::GameApplication;
constexpr const char* templateName = "Quorin_Application";
constexpr int lowest = std::numeric_limits<int>::min(), highest = std::numeric_limits<int>::max();

}  // namespace

GameApplication& GameApplication::CreateOrGet(World& world) {
  if (auto* found = world.Find<GameApplication>()) return *found;
  SceneObject* made = nullptr;
  if (const auto content = LoadFrameworkResource<engine::Template>(world, templateName)) {
    made = &content->Instantiate(nullptr);
  } else {
    engine::Error("Unable to load {} - creating object with defaults", templateName);
    made = &world.AddObject(templateName);
  }
  made->Outlive();
  return made->GetOrAdd<GameApplication>();
}

GameApplication* GameApplication::CreateInstanceSync(World& world) {
  if (auto* running = world.Find<GameApplication>(); running && running->HasStarted()) {
    LogError(logModule,
             "calling GameApplication sync init while in async init - this is a serious error, unless in a special "
             "debug mode!!");
    return running;
  }
  LogDebug(logModule, "creating GameApplication instance synchronously");
  GameApplication& kernel = CreateOrGet(world);
  if (kernel.AllowSynchronousCreation) {
    RunAtOnce(kernel.Init(true));
    return &kernel;
  }
  if (const std::string scene = kernel.synchronousCreationFallbackScene; !scene.empty()) {
    LogDebug(logModule, "synchronous creation not allowed in this game - reverting to scene {0}", scene);
    kernel.Object().Destroy();
    world.scenes.Load(scene);
  } else {
    CoreLogger::LogCritical(logModule, "synchrnous creation not allowed in this Game!!!");
  }
  return nullptr;
}

GameApplication* GameApplication::Instance(const World& world) {
  auto* kernel = world.Find<GameApplication>();
  if (!kernel || kernel->phase_ < Phase::Queued)
    LogWarning(logModule, "early access to application singleton - consider revising!");
  return kernel;
}

void GameApplication::OnCreate() {
  missingScenes_ = GetWorld().scenes.Failed.Connect(
      this, [this](const std::string& name) { FailStart(fmt::format("the scene {} cannot be opened", name)); });
  CoreLogger::SetProvider(CoreLogger::EngineLoggerProvider(&GetWorld().clock));
  LoggerModules::Register();
  if (const auto settings =
          GetWorld().assets ? GetWorld().assets->Find<FenroSettingsData>("FenroSettingsData") : nullptr)
    CoreLogger::SetEnabled(settings->IsCoreLoggerEnabled);
  LogDebug(LoggerModules::Tasks, "dispatcher {0} starting up!", Object().Name());
}

void GameApplication::OnUpdate(float seconds) {
  dispatcher.Work(actionsPerIteration);
  modules_.Update(seconds);
}

void GameApplication::OnDestroy() {
  LogDebug(LoggerModules::Tasks, "dispatcher {0} going down", Object().Name());
  CoreLogger::SetProvider(CoreLogger::EngineLoggerProvider());  // the clock goes with this world
}

void GameApplication::OnFree() {
  if (modules_.IsStarted()) modules_.Stop();
}

Routine GameApplication::Init(bool block) {
  if (HasStarted()) {
    LogError(logModule, "attempt to initialize kernel while already doing so!");
    co_return;
  }
  phase_ = Phase::Starting;
  GetWorld().machine.frameRate = targetFrameRate;
  auto& queue = Object().GetOrAdd<TaskQueue>();
  QueueStart(queue, block);
  if (block) queue.HandleAll();

  for (const double begun = GetWorld().clock.Time(); phase_ == Phase::Starting; co_await engine::NextFrame{})
    if (GetWorld().clock.Time() - begun > initTimeout)
      LogWarning(logModule, "timeout in creating GameApplication object");

  if (phase_ == Phase::Queued) modules_.Start();
  if (!modules_.Get<ContextRoot>()) FailStart("the injected world could not be built");
  if (!block) co_await engine::Until{[this] { return contextServicesInitDone_ && phase_ != Phase::Failed; }};
  if (phase_ != Phase::Failed) phase_ = Phase::Ready;
  if (block) co_return;
  InitDone();
  LogDebug(logModule, "GameApplication succesfully finished Init!");
}

void GameApplication::QueueStart(TaskQueue& queue, bool block) {
  const auto add = [&](auto action, const char* name) { startTasks_.push_back(queue.Enqueue(action, name)); };
  const auto loadThresholds = [this] { LoadLoggerConfig(*services_.Get<IConfigurationService>()); };
  add([this] { modules_.Collect(); }, "Create Resolvers");
  add([this] { services_.AddProviders(Object().FindAll<IService>()); }, "Add Service Providers to Service Resolver");
  QueueService<IConfigurationService, ConfigurationServiceAdaptor>(queue, block);
  QueueService<IModalityManager>(queue, block);
  QueueService<IRealtimeMultiplayerService>(queue, block);
  QueueService<IBackButtonService>(queue, block);
  QueueService<IGeneralDialogService>(queue, block);
  QueueService<ILocalNotificationServices>(queue, block);
  add(loadThresholds, "load the logger configuration");
  QueueModules(queue, lowest, -1, block);
  QueueService<IAssetManager, EngineAssetManager>(queue, block);
  QueueService<ISceneManager, EngineSceneManager>(queue, block);
  QueueModules(queue, 0, 0, block);
  QueueModules(queue, 1, highest, block);
  add(loadThresholds, "load the logger configuration again");  // for modules that came meanwhile
  add([this] { phase_ = phase_ == Phase::Starting ? Phase::Queued : phase_; }, "finish");
}

// Served by a component of the kernel's template, or else by the fallback.
template <class Service, class Fallback>
void GameApplication::QueueService(TaskQueue& queue, bool block) {
  services_.AddService<Service>();
  services_.AddProvider<Service, Fallback>([&] {
    if constexpr (std::is_constructible_v<Fallback, GameApplication&>) {
      return std::make_shared<Fallback>(*this);
    } else {
      return std::make_shared<Fallback>();
    }
  });
  startTasks_.push_back(queue.Enqueue([=, this] { return FindService<Service>(block); },
                                      "find service " + engine::TypeName(typeid(Service))));
}

void GameApplication::QueueModules(TaskQueue& queue, int fromStage, int toStage, bool block) {
  const char* which = toStage < 0 ? "below 0" : fromStage > 0 ? "above 0" : "0";
  startTasks_.push_back(queue.Enqueue([=, this] { return InitModules(fromStage, toStage, block); },
                                      fmt::format("modules of stage {}", which)));
}

template <class Service>
Routine GameApplication::FindService(bool block) {
  const engine::Task<> found;
  const auto tell = [found](TaskEnding ending, const std::shared_ptr<Service>& service) {
    LogDebug(logModule, "done preparing service {0}: {1}; provider is: {2}", engine::TypeName(typeid(Service)),
             engine::NameOf(ending), service ? engine::TypeNameOf(*service) : "null");
    found.Resolve();
  };
  if (block) {
    const auto service = services_.Get<Service>();
    tell(service ? TaskEnding::Done : TaskEnding::Cancelled, service);
  } else {
    services_.Get<Service>(tell);
  }
  co_await found;
}

Routine GameApplication::InitModules(int fromStage, int toStage, bool block) {
  const engine::Task<> ready;
  if (block) {
    modules_.Init(fromStage, toStage);
    ready.Resolve();
  } else {
    modules_.Init(fromStage, toStage, [ready] { ready.Resolve(); });
  }
  co_await ready;
}

float GameApplication::Progress() const {
  if (IsReady()) return 1;
  float done = 0;
  for (const TaskPtr& task : startTasks_) done += std::min(task->Progress(), 1.f);
  return done / static_cast<float>(startTasks_.size() + 1);  // the start commands are one more
}

void GameApplication::FailStart(const std::string& why, std::string_view text) {
  if (phase_ == Phase::Open || phase_ == Phase::Failed) return;
  phase_ = Phase::Failed;
  LogError("Init", "failed to start the application: {}", why);
  const engine::Machine& machine = GetWorld().machine;
  std::string message = PlayerText(machine, text);
  const std::filesystem::path log = machine.paths.player / "log.txt";  // says why, for those who can help
  if (exists(log)) message += "\n\n" + log.string();
  const auto isShown = std::make_shared<bool>(false);  // one that nobody draws is answered within the call
  machine.device->ShowAlert(
      {.title = PlayerText(machine, "txt_start_title"),
       .message = std::move(message),
       .button = PlayerText(machine, "txt_common_ok")},
      [quit = machine.quit, fail = machine.fail, isShown, why](engine::AlertAnswer) { *isShown ? quit() : fail(why); });
  *isShown = true;
}

void GameApplication::TryStep(const std::function<void()>& step) {
  try {
    step();
  } catch (const std::exception& fault) {
    FailStart(fault.what());
  }
}

void GameApplication::OnFocus(bool focused) {
  LogInfo(logModule, "Game {0} focus at time: {1}", focused ? "gained" : "lost", GetWorld().clock.RealTime());
  (focused ? GainedFocus : LostFocus)();
}

void GameApplication::OnPause(bool paused) {
  const double now = GetWorld().clock.RealTime();
  if (paused) {
    LogInfo(logModule, "Game Paused at time {0}", now);
    pauseStart_ = now;
    Paused();
  } else {
    LogInfo(logModule, "Game Resumed at time {0}, after {1} seconds", now, now - pauseStart_);
    Resumed(static_cast<float>(now - std::exchange(pauseStart_, 0)));
  }
}

void GameApplication::OnSceneLoaded(std::string_view name) {
  if (phase_ == Phase::Ready) phase_ = Phase::Open;
  LevelLoaded(std::string(name));
}

void GameApplication::OnQuit() {
  LogInfo(logModule, "application quit!");
  Quit();
}

}  // namespace framework
