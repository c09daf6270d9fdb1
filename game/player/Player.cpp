#include "game/player/Player.h"

#include "engine/frame/World.h"
#include "framework/online/Ads.h"
#include "game/player/Bars.h"
#include "game/player/DailyGift.h"
#include "game/player/ItemLock.h"
#include "game/player/Makers.h"
#include "game/player/Progress.h"

namespace game {
namespace {

// Whoever gives coins need not know the purse: a watched video, a gift from elsewhere.
class CollectCoinsCommand : public framework::GameCommand<const std::vector<framework::GameElementData>&> {
 public:
  void Execute(const std::vector<framework::GameElementData>& goods) override {
    for (const framework::GameElementData& element : goods)
      if (element.type == framework::GameElementType::Currency && element.value > 0) purse_->AddCoin(element.value);
  }

 private:
  Inject<CurrencyDataManager> purse_;
};

}  // namespace

void AddPlayer(World& world) {
  world.types.Add<GameButtonStateControl, GoldGainEffect, ProgressBarControl, RaisesBars, TopUIDepthControl,
                  UICoinControl, UIExperienceContorl>();
  AddDailyGift(world);
  world.contexts.AddBinder("game", [](engine::Context& game) {
    game.BindShared<CoinAddSignal, CoinReduceSignal, PlayerLevelExpChangeSignal, PlayerLevelUpSignal,
                    AchievementReachedSignal, CurrencyDataManager, LevelDataManager, GameCenterData, GameMakerDataMgr,
                    DailyGift>();
    engine::BindCommands<framework::CollectGameElementsSignal, CollectCoinsCommand>(game);
    game.BindShared<GenerateStarSingal, GoldFlyToScoreBarFinishSignal, GoldScoreBarResetSignal,
                    FinishedStarCompleteSignal, EndSceneSignal, ProgressBarSignal, ProgressData>();
  });
}

}  // namespace game
