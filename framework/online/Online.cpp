#include "framework/online/Online.h"

#include "framework/kernel/ServiceBindings.h"
#include "framework/online/Ads.h"
#include "framework/online/PlatformIds.h"
#include "framework/online/PublisherPlugin.h"
#include "framework/online/SessionStart.h"
#include "framework/online/Wexo.h"
#include "framework/online/economy/Economy.h"
#include "framework/online/economy/Suites.h"

namespace framework {

void BindOnline(Context& main) {
  BindPublisherPlugin(main);
  main.BindShared<WexoSessionStartSignal, WexoRestartAppSignal, WexoAudienceProvider>();

  auto& providers = *main.Get<ServiceProviders>();
  providers.Add<IWexoCoreInitializer, WexoCoreInitializer>();
  providers.Add<IWexoCoreServices, WexoCoreServices>();
  providers.Add<ICrashTools, WexoCrashTools>();
  BindAds(main);
  main.BindShared<RequestBannersSignal, LeaderboardConfigModel, AchievementsConfigModel>();
  engine::BindCommands<RequestBannersSignal, ShowBannersCommand>(main);
  BindEconomy(main);
  AddEconomySuites(main);
}

}  // namespace framework
