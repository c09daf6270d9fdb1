#include "framework/online/Online.h"

#include "engine/assets/RecordAsset.h"
#include "engine/frame/World.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/ServiceBindings.h"
#include "framework/online/Ads.h"
#include "framework/online/Permissions.h"
#include "framework/online/PlatformIds.h"
#include "framework/online/PublisherPlugin.h"
#include "framework/online/SessionStart.h"
#include "framework/online/Suites.h"
#include "framework/online/Wexo.h"
#include "framework/online/economy/Economy.h"
#include "framework/online/economy/Suites.h"
#include "framework/online/live/Live.h"
#include "framework/online/people/Account.h"
#include "framework/online/people/Countries.h"
#include "framework/online/people/Pictures.h"
#include "framework/online/people/PlatformPlayers.h"
#include "framework/online/people/Requests.h"
#include "framework/online/people/SocialMap.h"
#include "framework/online/publishing/AppShelf.h"
#include "framework/online/publishing/Notifications.h"
#include "framework/online/publishing/RateUs.h"
#include "framework/online/publishing/Reports.h"

namespace framework {
namespace {

void BindPublishing(Context& main) {
  main.BindShared<BannerAdsShownSignal, BannerAdsHiddenSignal, BannerAdsWillDisplaySignal, BannerAdsClosedSignal,
                  RequestBannersSignal, RateUsStateModel, FenroAnalyticsProvider, AnalyticsEvents,
                  NotificationClickedSignal, NotificationsReceivedSignal>();
  engine::BindCommands<RequestBannersSignal, ShowBannersCommand>(main);
  engine::BindCommands<RequestAppShelfSignal, ShowAppShelfCommand>(main);
  main.Get<ServiceProviders>()->Add<IBannerAds, WexoBannerAdsProvider>();
}

void BindPeople(Context& main) {
  main.BindShared<LeaderboardConfigModel, AchievementsConfigModel, SocialImageReadySignal, SocialStateModel,
                  RelationshipScoreStateModel, RelationshipsScoresUpdateSignal, SocialSyncStartedSignal,
                  SocialSyncCompletedSignal, SocialNetworkServerVerificationCompleteSignal, SocialSync,
                  SocialServiceEvents, RegionalService, RemoteImageService>();
  main.BindShared<SocialServiceAuthenticateSignal, RequestShowAchievementsSignal, RequestShowLeaderboardSignal,
                  SocialNetworkLoginCompletedSignal, SocialNetworkUserEmailReadySignal,
                  SocialNetworkAppRequestSignal>();
  engine::BindCommands<SocialServiceAuthenticateSignal, SocialServiceAuthenticateCommand>(main);
  engine::BindCommands<RequestShowAchievementsSignal, ShowAchievementsCommand>(main);
  engine::BindCommands<RequestShowLeaderboardSignal, ShowLeaderboardButtonCommand>(main);
  engine::BindCommands<SocialNetworkLoginCompletedSignal, SocialNetworkAuthenticateCommand>(main);
  engine::BindCommands<SocialNetworkUserEmailReadySignal, SocialNetworkUserEmailReadyCommand>(main);
  engine::BindCommands<SocialNetworkAppRequestSignal, SocialNetworkAppRequestResultCommand>(main);
}

}  // namespace

void AddOnlineTypes(World& world) {
  world.types.Add<AchievementsButtonView, AdjustToBannersHeightView, EngineNotifications, FacebookLoginButtonView,
                  InviteFriendsButtonView, LeaderboardButtonView, MessagesView, MoreAppsButtonView, RateUsView,
                  RewardedAdsButtonView, SendRequestView, ShareButtonView, SocialMapView, SocialNotConnectedCanvas>();
  AddLiveTypes(world.types);
  if (world.assets) engine::AddRecordLoader<ISO3166>(*world.assets);
}

void BindOnline(Context& main) {
  BindPublisherPlugin(main);
  main.BindShared<WexoSessionStartSignal, WexoRestartAppSignal, WexoAudienceProvider>();
  const engine::Machine& machine = main.Get<GameApplication>()->GetWorld().machine;
  main.BindValue(std::make_shared<IAndroidPermissionWrapper>(machine), engine::Reach::Shared);

  auto& providers = *main.Get<ServiceProviders>();
  providers.Add<IWexoCoreInitializer, WexoCoreInitializer>();
  providers.Add<IWexoCoreServices, WexoCoreServices>();
  providers.Add<ICrashTools, WexoCrashTools>();
  BindAds(main);
  BindEconomy(main);
  BindPublishing(main);
  BindPeople(main);
  BindLive(main);
  BindRequests(main);
  BindAccount(main);
  AddLiveSuites(main);
  AddOnlineSuites(main);
  AddEconomySuites(main);
}

}  // namespace framework
