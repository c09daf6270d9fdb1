#include "framework/online/PluginServices.h"
#include "framework/online/SessionStart.h"
#include "framework/online/Wexo.h"
#include "framework/online/publishing/Reports.h"
#include "kernel_game.h"

namespace framework {
namespace {

class ServicesTest : public KernelGame {
 protected:
  Context& Main() { return *world.contexts.First(); }
};

TEST_F(ServicesTest, NobodyIsAskedForARatingAgainSoonNorOnceHeSaidNever) {
  world.machine.wallClock->FollowFrames();
  Start();
  Frames(4);
  const auto rateUs = Main().Get<IRateUsService>();
  const auto wait = [&](float minutes) { world.machine.wallClock->Advance(minutes * 60); };
  EXPECT_TRUE(rateUs->ShouldShowRateUs());
  rateUs->Show(true);
  wait(2.9f);
  EXPECT_FALSE(rateUs->ShouldShowRateUs());
  wait(0.2f);
  EXPECT_TRUE(rateUs->SmallSatisfactionPointReached());

  rateUs->DialogResultEvent(RateUsDialogResult::Later, true, false);
  wait(60);
  EXPECT_FALSE(rateUs->ShouldShowRateUs());
  EXPECT_FALSE(Main().Make<RateUsService>()->ShouldShowRateUs()) << "after a restart";
}

TEST_F(ServicesTest, NobodyIsAskedForARatingWithoutAStore) {
  Start();
  Frames(4);
  Main().BindValue(std::make_shared<QVPRateUs>());
  EXPECT_FALSE(Main().Get<IRateUsService>()->ShouldShowRateUs());
}

// A view of the publisher that does what the test says.
template <class Facade>
class Staged : public Facade {
 public:
  bool IsReady() const override { return isReady; }
  bool Show(const std::string&, std::function<void()> onContinue) override {
    end = std::move(onContinue);
    if (!accepts) end();
    return accepts;
  }
  bool isReady = true, accepts = true;
  std::function<void()> end;
};

struct StagedVideo : QVPRewardedAds {
  bool IsReady() const override { return true; }
  bool Show(const std::string&, Result onResult) override {
    end = std::move(onResult);
    return true;
  }
  Result end;
};

TEST_F(ServicesTest, WhoeverAsksForAnAdHearsWhatBecameOfItInOrder) {
  const auto ad = std::make_shared<Staged<QVPInterstitials>>();
  world.contexts.AddBinder("game", [ad](Context& game) {
    game.BindValue<QVPInterstitials>(ad, engine::Reach::Shared);
    game.Bind<ILocationManager, WexoLocationManagerProvider>(engine::Reach::Shared);
  });
  Start();
  Frames(4);
  Lines heard;
  const auto note = [&](const char* what) {
    return [&heard, what](const LocationResult& result) {
      heard.push_back(fmt::format("{} {} {}", result.location, what, result.success));
    };
  };
  const Connection listening[] = {Main().Get<InterstitialShownSignal>()->Connect(note("shown")),
                                  Main().Get<InterstitialDoneSignal>()->Connect(note("done")),
                                  Main().Get<LocationShownSignal>()->Connect(note("covers")),
                                  Main().Get<LocationClosedSignal>()->Connect(note("closed"))};
  const struct {
    bool isReady, accepts;
    Lines atOnce, atItsEnd;
  } cases[] = {
      {false, false, {"sceneTransitions shown false", "sceneTransitions done false"}, {}},
      {true, false, {"sceneTransitions closed true", "sceneTransitions done true", "sceneTransitions shown false"}, {}},
      {true,
       true,
       {"sceneTransitions covers true", "sceneTransitions shown true"},
       {"sceneTransitions closed true", "sceneTransitions done true"}},
  };
  for (const auto& c : cases) {
    ad->isReady = c.isReady;
    ad->accepts = c.accepts;
    Main().Get<RequestInterstitialSignal>()->Dispatch("");
    EXPECT_EQ(std::exchange(heard, {}), c.atOnce);
    Frames(1);
    if (c.isReady && c.accepts) ad->end();
    EXPECT_EQ(std::exchange(heard, {}), c.atItsEnd);
  }
}

// Plugins tell the end of an ad twice, or never.
TEST_F(ServicesTest, AnAdThatMisbehavesNeitherPaysTwiceNorEndsAllOthers) {
  const auto ad = std::make_shared<Staged<QVPInterstitials>>();
  const auto video = std::make_shared<StagedVideo>();
  world.contexts.AddBinder("game", [&](Context& game) {
    constexpr auto shared = engine::Reach::Shared;
    game.BindValue<QVPInterstitials>(ad, shared);
    game.BindValue<QVPRewardedAds>(video, shared);
    game.Bind<ILocationManager, WexoLocationManagerProvider>(shared);
    game.Bind<IRewardedAds, WexoRewardedAdsProvider>(shared);
  });
  Start();
  Frames(4);
  int over = 0;
  Lines watched;
  const Connection ends = Main().Get<InterstitialDoneSignal>()->Connect([&](const LocationResult&) { ++over; });
  const Connection results = Main().Get<RewardedAdResultSignal>()->Connect(
      [&](bool all, const GameElementData& reward) { watched.push_back(reward.key + (all ? " yes" : " no")); });
  const auto showAd = [&] { Main().Get<RequestInterstitialSignal>()->Dispatch(""); };
  const auto showVideo = [&](const char* key) {
    Main().Get<RequestRewardedAdsSignal>()->Dispatch(GameElementData::CreateState(key, 0));
  };

  showAd();
  const auto first = ad->end;
  first();
  showAd();
  first();
  EXPECT_EQ(over, 1) << "the second ad is still there";

  showVideo("hat");
  const auto hat = video->end;
  showVideo("shoe");  // a double tap: that one fails alone
  hat(true);
  hat(true);
  EXPECT_EQ(std::exchange(watched, {}), (Lines{"shoe no", "hat yes"}));

  showVideo("hat");
  const auto silent = video->end;
  Frames(1000);
  showAd();
  ad->end();
  EXPECT_EQ(over, 3) << "the one that never told is over, too";
  showVideo("shoe");
  silent(true);
  video->end(true);
  EXPECT_EQ(watched, Lines{"shoe yes"});
}

struct Strip : QVPBanners {
  void Show() override { StatusEvent(50); }
  void Hide() override { StatusEvent(0); }
};

TEST_F(ServicesTest, BannersMakeRoomForTheAppShelfAndComeBack) {
  const auto shelf = std::make_shared<Staged<QVPPromotion>>();
  world.contexts.AddBinder("game", [shelf](Context& game) {
    constexpr auto shared = engine::Reach::Shared;
    game.BindValue<QVPPromotion>(shelf, shared);
    game.Bind<QVPBanners, Strip>(shared);
    game.Bind<ILocationManager, WexoLocationManagerProvider>(shared);
    game.Bind<IBannerAds, WexoBannerAdsProvider>(shared);
  });
  Start();
  Frames(4);
  const auto banners = Main().Get<IBannerAds>();
  const auto visitShelf = [&] {
    Main().Get<RequestAppShelfSignal>()->Dispatch();
    const bool behind = banners->IsShowing();
    shelf->end();
    return behind;
  };
  EXPECT_FALSE(visitShelf());
  EXPECT_FALSE(banners->IsShowing()) << "there were none before";
  EXPECT_TRUE(banners->Show().IsResolved());
  EXPECT_FALSE(visitShelf());
  EXPECT_TRUE(banners->IsShowing());
}

TEST_F(ServicesTest, BannersFollowTheViewOfTheSessionWhetherItCameOrNot) {
  const auto view = std::make_shared<Staged<QVPCrossPromotion>>();
  world.contexts.AddBinder("game", [view](Context& game) {
    game.BindValue<QVPCrossPromotion>(view, engine::Reach::Shared);
    game.Bind<ILocationManager, WexoLocationManagerProvider>(engine::Reach::Shared);
    engine::BindCommands<WexoSessionStartSignal, ShowSessionStartCommand>(game);
  });
  Start();
  Frames(4);
  int banners = 0;
  const Connection counting = Main().Get<RequestBannersSignal>()->Connect([&] { ++banners; });

  for (const bool comes : {false, true}) {
    view->isReady = false;
    banners = 0;
    world.clock.SetScale(0);  // the game may stand still meanwhile
    Main().Get<WexoSessionStartSignal>()->Dispatch();
    Frames(50);
    EXPECT_EQ(banners, 0);
    view->isReady = comes;
    if (comes) view->ReadyEvent(true);
    Frames(60);
    EXPECT_EQ(view->end != nullptr, comes);
    EXPECT_EQ(banners, comes ? 0 : 1);
    if (comes) view->end();
    EXPECT_EQ(banners, 1);
  }
}

struct HeardReports : QVPAnalytics {
  void LogEvent(std::int64_t targets, const std::string& name, const Json& parameters, bool) override {
    lines.push_back(fmt::format("{} {} {}", targets, name, parameters.Write()));
  }
  Lines lines;
};

TEST_F(ServicesTest, EventsGoWhereTheyAreWantedWithTheMinutesPlayed) {
  const auto heard = std::make_shared<HeardReports>();
  world.contexts.AddBinder("game",
                           [heard](Context& game) { game.BindValue<QVPAnalytics>(heard, engine::Reach::Shared); });
  world.clock.FollowFrames();
  Start();
  Frames(4);
  heard->lines.clear();
  const auto events = Main().Get<AnalyticsEvents>();
  events->ReportGenericEvent(GeneralAnalyticsEvents::AdShow);
  while (world.clock.UnscaledTime() < 6 * 3600) world.clock.Advance(1);
  events->ReportGenericEvent("won", {{"score", 5}});
  EXPECT_THROW(events->ReportGenericEvent("won", {{"game_time", 5}}), std::logic_error);
  Main().Get<IAnalyticsService>()->LogEvent("paid", Json::MakeObject(), false);
  EXPECT_EQ(heard->lines, (Lines{R"(0 ad_show {"game_time":0})", R"(0 won {"game_time":300,"score":5})", "2 paid {}"}));
}

}  // namespace
}  // namespace framework
