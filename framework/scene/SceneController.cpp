#include "framework/scene/SceneController.h"

#include "engine/frame/World.h"
#include "engine/object/Template.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/Logger.h"
#include "framework/scene/AssetManager.h"
#include "framework/scene/Stopwatch.h"

namespace framework {

using CoreLogger::LogDebug;
using CoreLogger::LogWarning;
using engine::NextFrame;

namespace {

constexpr auto logModule = LoggerModules::SceneManager;

}  // namespace

ISceneController& SceneController::Current(const World& world) {
  for (SceneController* controller : world.FindAll<SceneController>(engine::Search::All))
    if (controller->isCurrent_) return *controller;
  return *GameApplication::Instance(world);
}

void SceneController::OnCreate() {
  std::string before = "null";
  for (SceneController* other : GetWorld().FindAll<SceneController>(engine::Search::All)) {
    if (other == this) continue;
    other->SceneName() == SceneName()
        ? LogWarning(logModule, "scene controller with name {0} already active!", SceneName())
        : LogWarning(logModule, "scene controller {0} awakening while there are other active controllers!",
                     SceneName());
    if (std::exchange(other->isCurrent_, false)) before = other->SceneName();
  }
  isCurrent_ = true;
  LogDebug(logModule, "scene controller for scene {0} awakening and setting itself current instead of {1}", SceneName(),
           before);
}

void SceneController::OnStart() {
  StartRoutine(Init());
}

void SceneController::OnDestroy() {
  LogDebug(logModule, "scene controller {0} going down!", SceneName());
}

std::string SceneController::SceneName() const {
  return sceneName.empty() ? GetWorld().scenes.Current() : sceneName;
}

// ---------------------------------------------------------------- coming

bool SceneController::AddEntry(ISceneEntry& entry) {
  if (phase_ == Phase::Entering) return false;
  _pendingEntries.emplace_back(entry);
  return true;
}

Routine SceneController::Init() {
  const Stopwatch watch(GetWorld().clock);
  phase_ = Phase::Entering;
  std::vector<Ref<ISceneEntry>> entries;
  for (ISceneEntry* entry : Object().FindAll<ISceneEntry>()) entries.emplace_back(entry);
  for (const auto& entry : std::exchange(_pendingEntries, {})) entries.push_back(entry);
  LogDebug(logModule, "scene {0} Starting Init with {1} scene entries", SceneName(), entries.size());
  const auto waits = [](const Ref<ISceneEntry>& entry) { return entry && !entry->Done(); };
  for (bool inEntry = true; inEntry; co_await NextFrame{}) inEntry = std::ranges::any_of(entries, waits);
  phase_ = Phase::Running;
  if (auto* service = handleBackButton ? BackButton() : nullptr) {
    service->AddListener(*this);
    listens_ = true;
  }
  SceneStarted();
  LogDebug(logModule, "Init Done - took {0} seconds, {1} frames", watch.Seconds(), watch.Frames());
}

std::shared_ptr<engine::Template> SceneController::GetResource(const std::string& name) const {
  if (!ReadyToRun()) return nullptr;
  for (const IResourceLibrary* library : Object().FindAll<IResourceLibrary>())
    if (library != this)
      if (auto found = library->GetResource(name)) return found;
  return nullptr;
}

std::shared_ptr<engine::Template> AssetPreloader::GetResource(const std::string& name) const {
  const auto* found = _resources.Find(name);
  return found ? *found : nullptr;
}

Routine AssetPreloader::Load() {
  _resources =
      co_await AssetManagerOf(*GameApplication::Instance(GetWorld()))->LoadResources<engine::Template>(resourceNames);
  _done = true;
}

// The first scene stands before there is anything to inject.
IBackButtonService* SceneController::BackButton() const {
  engine::Context* context = GetWorld().contexts.First();
  return context ? context->Get<IBackButtonService>().get() : nullptr;
}

bool SceneController::HandleBackButtonPress() {
  BackButton()->DefaultBackButtonAction();
  return true;
}

// ---------------------------------------------------------------- going

bool SceneController::AddExit(ISceneExit& exit) {
  if (phase_ == Phase::Leaving) return false;
  _pendingExits.emplace_back(exit);
  return true;
}

void SceneController::PrepareToUnload() {
  LogDebug(logModule, "scene {0} received PrepareToUnload - calling Terminate", SceneName());
  StartRoutine(Terminate());
}

Routine SceneController::Terminate() {
  const Stopwatch watch(GetWorld().clock);
  std::vector<Ref<ISceneExit>> exits;
  for (ISceneExit* exit : Object().FindAll<ISceneExit>()) exits.emplace_back(exit);
  for (const auto& exit : std::exchange(_pendingExits, {})) exits.push_back(exit);
  LogDebug(logModule, "scene {0} Starting Terminate with {1} exits", SceneName(), exits.size());
  phase_ = Phase::Leaving;
  if (std::exchange(listens_, false)) BackButton()->RemoveListener(*this);
  std::vector<engine::Running> playing;
  for (const auto& exit : exits)
    if (exit) playing.push_back(StartRoutine(exit->ExitSequence()));
  for (const engine::Running& each : playing) co_await each;
  phase_ = Phase::Left;
  LogDebug(logModule, "Terminate Done in {0} seconds, {1} frames", watch.Seconds(), watch.Frames());
}

void SceneController::OnSceneClosing() {
  ReadyToUnload() ? LogDebug(logModule, "scene {0} received SceneClosing", SceneName())
                  : LogWarning(logModule, "scene {0} received SceneClosing without being ready!", SceneName());
}

Routine SceneExit::ExitSequence() {
  OnActivate();
  co_await engine::Until{[exit = Ref(this)] { return !exit || exit->_done; }};
}

}  // namespace framework
