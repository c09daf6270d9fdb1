#include "game/player/Player.h"

#include "engine/frame/World.h"
#include "game/player/ItemLock.h"
#include "game/player/Makers.h"

namespace game {

void AddPlayer(World& world) {
  world.types.Add<GameButtonStateControl>();
  world.contexts.AddBinder("game", [](engine::Context& game) {
    game.BindShared<CoinAddSignal, PlayerLevelExpChangeSignal, PlayerLevelUpSignal, AchievementReachedSignal,
                    CurrencyDataManager, LevelDataManager, GameCenterData, GameMakerDataMgr>();
  });
}

}  // namespace game
