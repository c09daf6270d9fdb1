#include "framework/kernel/Services.h"

#include "framework/kernel/Logger.h"

namespace framework {

using CoreLogger::LogDebug;
using CoreLogger::LogError;
using engine::TypeNameOf;

namespace {

constexpr auto logModule = LoggerModules::GameApplication;

}  // namespace

void ServiceResolver::AddProviders(const std::vector<IService*>& providers) {
  for (IService* provider : providers) providers_.push_back({provider});
}

Routine ServiceResolver::Initialise(Provider& provider) {
  if (provider.state != Provider::State::Dormant) co_return;
  try {
    co_await provider.service->InitService(*this);
    provider.state = Provider::State::Active;
  } catch (const std::exception& fault) {
    provider.state = Provider::State::Failed;
    LogError(logModule, "failed to initalize provider {0}: {1}", TypeNameOf(*provider.service), fault.what());
  }
}

Routine ServiceResolver::Resolve(Slot& slot) {
  for (Provider& provider : providers_) {
    if (!slot.Fits(*provider.service)) continue;
    co_await Initialise(provider);
    if (provider.state != Provider::State::Active) continue;
    slot.Use(*provider.service);
    LogDebug(logModule, "done preparing service {0}; provider is: {1}", slot.Name(), TypeNameOf(*provider.service));
    co_return;
  }
  IService& fallback = slot.UseFallback(kernel_);
  co_await fallback.InitService(*this);
  LogDebug(logModule, "done preparing service {0}; provider is: {1}", slot.Name(), TypeNameOf(fallback));
}

void ServiceResolver::BindAll(Context& context) {
  for (const auto& slot : slots_) slot->Bind(context);
}

}  // namespace framework
