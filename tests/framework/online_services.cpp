#include "framework/online/PluginServices.h"
#include "framework/online/SessionStart.h"
#include "framework/online/Wexo.h"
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
}

TEST_F(ServicesTest, NobodyIsAskedForARatingWithoutAStore) {
  Start();
  Frames(4);
  Main().BindValue(std::make_shared<QVPRateUs>());
  EXPECT_FALSE(Main().Get<IRateUsService>()->ShouldShowRateUs());
}

// Its views are ready when the test says so.
class Places : public ILocationManager {
 public:
  bool IsReady(const std::string&) const override { return ready; }
  engine::Task<LocationResult> Show(const std::string& location) override {
    shown.push_back(location);
    return engine::Task<LocationResult>::Resolved(LocationResult{.location = location, .success = true});
  }
  static inline bool ready = false;
  static inline Lines shown;
};

TEST_F(ServicesTest, BannersFollowTheViewOfTheSessionWhetherItCameOrNot) {
  world.contexts.AddBinder("game", [](Context& game) {
    game.Bind<ILocationManager, Places>(engine::Reach::Shared);
    engine::BindCommands<WexoSessionStartSignal, ShowSessionStartCommand>(game);
  });
  Start();
  Frames(4);
  int banners = 0;
  const Connection counting = Main().Get<RequestBannersSignal>()->Connect([&] { ++banners; });

  for (const bool comes : {false, true}) {
    Places::ready = false;
    banners = 0;
    Main().Get<WexoSessionStartSignal>()->Dispatch();
    Frames(50);
    EXPECT_EQ(banners, 0);
    Places::ready = comes;
    Frames(60);
    EXPECT_EQ(Places::shown, comes ? Lines{"sessionStart"} : Lines{});
    EXPECT_EQ(banners, comes ? 0 : 1);
    if (comes) Main().Get<LocationClosedSignal>()->Dispatch({.location = "sessionStart"});
    EXPECT_EQ(banners, 1);
  }
}

}  // namespace
}  // namespace framework
