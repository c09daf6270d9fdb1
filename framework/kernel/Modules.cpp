#include "framework/kernel/Modules.h"

#include "engine/data/TypeName.h"
#include "engine/frame/World.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/Logger.h"

namespace framework {

using CoreLogger::LogDebug;
using CoreLogger::LogError;
using CoreLogger::LogWarning;

namespace {

constexpr auto logModule = LoggerModules::GameApplication;

}  // namespace

GameApplication& Module::Kernel() const {
  return *Object().FindAbove<GameApplication>();
}

void ModuleContainer::Collect() {
  for (Module* module : kernel_.Object().FindAll<Module>()) {
    const std::string name = engine::TypeNameOf(*module);
    if (Find(typeid(*module))) {
      LogError(logModule, "there are two modules {0}; the second is left out", name);
    } else {
      all_.push_back({module, module->Sign(), typeid(*module), name});
    }
  }
}

ModuleContainer::Entry* ModuleContainer::Find(const std::type_info& type) {
  const auto found = std::ranges::find_if(
      all_, [&](const Entry& entry) { return entry.type == std::type_index(type) && entry.sign.IsAlive(); });
  return found == all_.end() ? nullptr : &*found;
}

// ---------------------------------------------------------------- one module

void ModuleContainer::Begin(Entry& entry, State state) {
  entry.state = state;
  entry.task = entry.module->FromEnumerableAction([at = entry.module] { return at->ModuleInitializer(); }, entry.name);
}

void ModuleContainer::Settle(Entry& entry, TaskEnding ending) {
  const bool hasGone = IsOk(ending) && !entry.sign.IsAlive();
  entry.ending = hasGone ? TaskEnding::Cancelled : ending;
  entry.state = IsOk(entry.ending) ? State::Ready : State::Failed;
  if (IsOk(entry.ending)) ready_.push_back(&entry);
}

bool ModuleContainer::Handle(Entry& entry, State state) {
  Begin(entry, state);
  Settle(entry, entry.task->TryHandle());
  const bool isReady = IsOk(entry.ending);
  CoreLogger::Log(SeverityOf(entry.ending), logModule,
                  isReady
                      ? fmt::format("successfully initialized module {0}", entry.name)
                      : fmt::format("failed to initalize module {0}: {1}", entry.name, engine::NameOf(entry.ending)));
  return isReady;
}

void ModuleContainer::StartOne(Entry& entry) {
  if (!entry.sign.IsAlive()) return;
  LogDebug(logModule, "starting module {0}", entry.name);
  try {
    entry.module->StartModule();
  } catch (const std::exception& fault) {
    LogError(logModule, "failed to initialize module {0}:{1}", entry.name, fault.what());
    std::erase(ready_, &entry);
    entry.state = State::Failed;
  }
}

// ---------------------------------------------------------------- a stage

std::vector<ModuleContainer::Entry*> ModuleContainer::Choose(int fromStage, int toStage) {
  std::vector<Entry*> chosen;
  for (Entry& entry : all_) {
    if (entry.state != State::Available || !entry.sign.IsAlive()) continue;
    const int stage = entry.module->Stage();
    if (stage >= fromStage && stage <= toStage) chosen.push_back(&entry);
  }
  return chosen;
}

void ModuleContainer::Init(int fromStage, int toStage) {
  LogDebug(logModule, "requested blocking initialization of modules stages {0} to {1}", fromStage, toStage);
  for (Entry* entry : Choose(fromStage, toStage)) {
    LogDebug(logModule, "located module {0}", entry->name);
    if (entry->state == State::Available) Handle(*entry, State::InPass);  // another one may have asked for it
  }
}

void ModuleContainer::Init(int fromStage, int toStage, std::function<void()> handler) {
  LogDebug(logModule, "requesgted non blocking initialization of modules stages {0} to {1}; total available: {2}",
           fromStage, toStage, std::ranges::count(all_, State::Available, &Entry::state));
  const std::vector<Entry*> chosen = Choose(fromStage, toStage);
  const auto remaining = std::make_shared<std::size_t>(chosen.size());
  const auto record = [this, remaining](Entry& entry, TaskEnding ending) {
    Settle(entry, ending);
    CoreLogger::Log(SeverityOf(entry.ending), logModule,
                    fmt::format("{0} module {1} ({2}); {3} modules remaining",
                                IsOk(entry.ending) ? "successfully done with" : "failed with", entry.name,
                                engine::NameOf(entry.ending), --*remaining));
  };
  std::vector<TaskPtr> tasks;
  for (Entry* entry : chosen) {
    LogDebug(logModule, "located module {0} - starting init", entry->name);
    Begin(*entry, State::InPass);
    entry->task->RequestedTimeout = kernel_.initTimeout;  // the others need not wait for ever
    entry->task->Done.Once(&kernel_, [record, entry](TaskEnding ending) { record(*entry, ending); });
    tasks.push_back(entry->task);
  }
  const auto finish = [=, handler = std::move(handler)](TaskEnding) {
    for (Entry* entry : chosen)  // one that has destroyed itself tells nothing
      if (entry->state == State::InPass) record(*entry, TaskEnding::Cancelled);
    handler();
  };
  kernel_.Parallelize(std::move(tasks))->Start(&kernel_, finish);
}

// ---------------------------------------------------------------- all that are ready

void ModuleContainer::Start() {
  if (std::exchange(started_, true)) return LogWarning(logModule, "Start called twice!");
  for (Entry* entry : std::vector(ready_)) StartOne(*entry);
}

void ModuleContainer::Update(float seconds) {
  if (!started_ || stopped_) return;
  for (std::size_t i = 0; i < ready_.size(); ++i)
    if (ready_[i]->sign.IsAlive()) engine::World::Guard([&] { ready_[i]->module->UpdateModule(seconds); });
}

void ModuleContainer::Stop() {
  if (!started_) return LogWarning(logModule, "Stop called before Start!");
  if (std::exchange(stopped_, true)) return LogWarning(logModule, "Stop called twice!");
  for (const Entry* entry : ready_) {
    if (entry->sign.IsFreed()) continue;
    LogDebug(logModule, "stopping and terminating module {0}", entry->name);
    engine::World::Guard([entry] { entry->module->StopModule(); });
    engine::World::Guard([entry] { entry->module->Terminate(); });
  }
}

// ---------------------------------------------------------------- on demand

Module* ModuleContainer::Provide(const std::type_info& type) {
  Entry* entry = Find(type);
  if (!entry) return nullptr;
  if (entry->state == State::OnDemand)
    LogError(logModule, "module {0} is initializing and cannot be retrieved at the moment", entry->name);
  if (entry->state == State::Available && Handle(*entry, State::OnDemand) && started_) StartOne(*entry);
  return entry->state == State::Ready && entry->sign.IsAlive() ? entry->module : nullptr;
}

void ModuleContainer::Provide(const std::type_info& type, Answer answer) {
  Entry* entry = Find(type);
  const State state = entry ? entry->state : State::Failed;
  if (state == State::Ready) return answer(TaskEnding::Done, entry->module);
  if (state == State::Failed || state == State::InPass) return answer(TaskEnding::Cancelled, nullptr);
  if (state == State::Available) {
    Begin(*entry, State::OnDemand);
    const TaskPtr work = entry->task;
    work->RequestedTimeout = kernel_.initTimeout;
    entry->task = kernel_.Parallelize({work});  // which also ends when the module has destroyed itself
    entry->task->Done.Once(&kernel_, [this, entry, work](TaskEnding) { Settle(*entry, work->Ending()); });
  }
  entry->task->Done.Once(&kernel_, [entry, answer = std::move(answer)](TaskEnding) {
    answer(entry->ending, IsOk(entry->ending) ? entry->module : nullptr);
  });
  if (state == State::OnDemand) return;
  entry->task->Done.Once(&kernel_, [this, entry](TaskEnding) {
    if (started_ && entry->state == State::Ready) StartOne(*entry);
  });
  entry->task->Start();
}

}  // namespace framework
