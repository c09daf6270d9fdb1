#include "game/player/Player.h"

#include "engine/frame/World.h"
#include "game/player/Bars.h"
#include "game/player/DailyGift.h"
#include "game/player/ItemLock.h"
#include "game/player/Makers.h"

namespace game {

void AddPlayer(World& world) {
  world.types.Add<GameButtonStateControl, RaisesBars, TopUIDepthControl, UICoinControl, UIExperienceContorl>();
  AddDailyGift(world);
  world.contexts.AddBinder("game", [](engine::Context& game) {
    game.BindShared<CoinAddSignal, PlayerLevelExpChangeSignal, PlayerLevelUpSignal, AchievementReachedSignal,
                    CurrencyDataManager, LevelDataManager, GameCenterData, GameMakerDataMgr, DailyGift>();
  });
}

}  // namespace game
