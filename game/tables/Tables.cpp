#include "game/tables/Tables.h"

#include "engine/frame/World.h"
#include "game/tables/ItemTables.h"
#include "game/tables/RewardTables.h"
#include "game/tables/ShowTables.h"

namespace game {

void AddTables(World& world) {
  world.contexts.AddBinder("game", [](engine::Context& game) {
    game.BindShared<GLD_PlayerLvToCountConfig, GLD_LevelsConfig, GLD_CityConfig, GLD_ModelNameConfig,
                    GLD_LeaderBoardConfig, GLD_LeaderBoardBaseCoinConfig, GLD_LeaderBoardNpcConfig, GLD_DailyGiftConfig,
                    GLD_OrderConfig, GLD_OrderBuyerConfig, GLD_ListOfItemsConfig, GLD_ListOfMakerConfig,
                    GLD_DressToMakerIDConfig, GLD_FashionShowConfigData, GLD_PlayerLevelModelCountConfig,
                    GLD_RankConfig, GLD_RankBaseCoinConfig, GLD_AchievementConfigData, GLD_FashionRentCostConfig>();
  });
}

}  // namespace game
