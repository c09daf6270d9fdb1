#include "game/player/Player.h"

#include "engine/frame/World.h"
#include "game/player/Bars.h"
#include "game/player/DailyGift.h"
#include "game/player/ItemLock.h"
#include "game/player/Makers.h"
#include "game/player/Progress.h"

namespace game {

void AddPlayer(World& world) {
  world.types.Add<GameButtonStateControl, GoldGainEffect, GoldGainEffectManager, ProgressBarControl, RaisesBars,
                  TopUIDepthControl, UICoinControl, UIExperienceContorl>();
  AddDailyGift(world);
  world.contexts.AddBinder("game", [](engine::Context& game) {
    game.BindShared<CoinAddSignal, CoinReduceSignal, PlayerLevelExpChangeSignal, PlayerLevelUpSignal,
                    AchievementReachedSignal, LeaderBoardScoreSignal, CurrencyDataManager, LevelDataManager,
                    GameCenterData, GameMakerDataMgr, DailyGift>();
    game.BindShared<GenerateStarSingal, GoldFlyToScoreBarFinishSignal, GoldScoreBarResetSignal,
                    FinishedStarCompleteSignal, EndSceneSignal, ProgressBarSignal, ProgressData>();
  });
}

}  // namespace game
