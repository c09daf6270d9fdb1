#include "framework/kernel/Services.h"

#include "engine/data/TypeName.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/Logger.h"

namespace framework {

using CoreLogger::LogDebug;
using engine::TypeNameOf;

namespace {

constexpr auto logModule = LoggerModules::GameApplication;

const auto pointer = [](const auto& provider) { return provider.get(); };

}  // namespace

std::string ServiceResolver::Slot::Name() const {
  return engine::TypeName(*type);
}

// ---------------------------------------------------------------- who can serve

bool ServiceResolver::IsProviderKnown(const IService& provider) const {
  const auto has = [&](const auto& list) { return std::ranges::find(list, &provider, pointer) != list.end(); };
  return has(active_) || has(failed_) ||
         std::ranges::any_of(dormant_, [&](const Dormant& each) { return each.provider.get() == &provider; });
}

void ServiceResolver::AddProvider(IService& provider, int priority) {
  if (IsProviderKnown(provider))
    return LogDebug(logModule, "provider {0} already handled by this container", TypeNameOf(provider));
  dormant_.push_back({ServicePtr(std::shared_ptr<void>(), &provider), priority});
}

int ServiceResolver::AddProviders(const std::vector<IService*>& providers) {
  const std::size_t before = dormant_.size();
  for (IService* provider : providers) AddProvider(*provider);
  return static_cast<int>(dormant_.size() - before);
}

void ServiceResolver::AddFactory(Slot& slot, Factory factory) {
  const auto same = std::ranges::find(slot.factories, factory.provider, &Factory::provider);
  same == slot.factories.end() ? slot.factories.push_back(std::move(factory)) : void(*same = std::move(factory));
}

std::vector<IService*> ServiceResolver::ActiveProviders() const {
  std::vector<IService*> all;
  std::ranges::transform(active_, std::back_inserter(all), pointer);
  return all;
}

std::vector<IService*> ServiceResolver::Providers() const {
  std::vector<IService*> all;
  for (const Dormant& each : dormant_) all.push_back(each.provider.get());
  std::ranges::transform(active_, std::back_inserter(all), pointer);
  return all;
}

// ---------------------------------------------------------------- who serves

// Whether somebody serves already, if only something else so far.
bool ServiceResolver::Fetch(Slot& slot) {
  if (slot.provider) return true;
  if (!slot.isDeclared) {
    CoreLogger::LogNotice(logModule, "requested service {0} is not known to this container!", slot.Name());
    return false;
  }
  const auto serves = std::ranges::find_if(active_, [&](const ServicePtr& each) { return slot.fits(*each); });
  if (serves == active_.end()) return false;
  LogDebug(logModule, "adding service {0}, provided by {1}", slot.Name(), TypeNameOf(**serves));
  slot.provider = *serves;
  return true;
}

ServiceResolver::ServicePtr ServiceResolver::TakeDormant(const Slot& slot) {
  auto first = dormant_.end();
  for (auto each = dormant_.begin(); each != dormant_.end(); ++each)
    if (slot.fits(*each->provider) && (first == dormant_.end() || each->priority < first->priority)) first = each;
  if (first == dormant_.end()) return nullptr;
  ServicePtr taken = std::move(first->provider);
  dormant_.erase(first);
  return taken;
}

Routine ServiceResolver::Activate(Slot& slot, Pace pace) {
  const bool isSought = slot.search && !slot.search->IsOver();
  if (pace == Pace::AtOnce && isSought) co_return;  // who serves it needs frames
  LogDebug(logModule, "adding service {0}, now looking for provider...", slot.Name());
  for (std::size_t made = 0; !slot.provider;) {
    ServicePtr provider = TakeDormant(slot);
    const bool isFallback = !provider;
    if (isFallback && made == slot.factories.size()) co_return;
    if (isFallback) provider = slot.factories[made++].make();
    if (!provider) continue;
    const std::string name = TypeNameOf(*provider);
    const TaskPtr task = kernel_.FromEnumerableAction([this, provider] { return provider->InitService(*this); }, name);
    TaskEnding ending = TaskEnding::Cancelled;
    if (pace == Pace::AtOnce) {
      ending = task->TryHandle();
    } else {
      task->Start(kernel_.initTimeout);
      co_await engine::Until{[task] { return task->IsOver(); }};
      ending = task->Ending();
    }
    if (IsOk(ending)) {
      LogDebug(logModule, "successfully iniialized provider {0} for service {1}", name, slot.Name());
      active_.push_back(provider);
      slot.provider = provider;
    } else {
      CoreLogger::Log(SeverityOf(ending), logModule,
                      fmt::format("failed to initalize provider {0} for service {1}", name, slot.Name()));
      if (!isFallback) failed_.push_back(provider);
    }
  }
}

void ServiceResolver::Find(Slot& slot, std::function<void(const ServicePtr&)> tell) {
  if (Fetch(slot)) return tell(slot.provider);
  const bool isUnderWay = slot.search && !slot.search->IsOver();
  if (!isUnderWay)
    slot.search = kernel_.FromEnumerableAction(EnumerableAction::Action<ServicePtr>{
        .actionFactory = [this, &slot] { return Activate(slot, Pace::OverFrames); },
        .resultGetter = [&slot] { return slot.provider; },
        .name = slot.Name()});
  slot.search->Done.Once(&kernel_, [&slot, tell = std::move(tell)](TaskEnding) { tell(slot.search->Result()); });
  if (!isUnderWay) slot.search->Start();
}

void ServiceResolver::StartProviders() {
  LogDebug(logModule, "resolver starting all providers...");
  for (Slot& slot : slots_) {
    if (!slot.isDeclared || slot.provider) continue;
    if (!Fetch(slot)) RunAtOnce(Activate(slot, Pace::AtOnce));
    if (slot.provider)
      LogDebug(logModule, "resolver will now provide for service {0} with {1}", slot.Name(),
               TypeNameOf(*slot.provider));
  }
}

void ServiceResolver::BindAll(Context& context) {
  for (const Slot& slot : slots_)
    if (slot.isDeclared && slot.provider) slot.bind(context, slot.provider);
}

}  // namespace framework
