#include "engine/data/Json.h"
#include "framework/util/Collections.h"
#include "tests/game/player_game.h"

namespace game {
namespace {

TEST_F(PlayerGame, RowsThatPointNowhereAreNamedByFileAndLine) {
  const TemporaryFolder data;
  for (const char* part :
       {"streaming/GLD", "resources/diy", "resources/asset_config/role_dress", "resources/GameLocalization.csv"}) {
    std::filesystem::create_directories((data.path / part).parent_path());
    std::filesystem::copy(std::filesystem::path("build/data") / part, data.path / part,
                          std::filesystem::copy_options::recursive);
  }
  engine::Assets copy(data.path);
  world.assets = &copy;
  std::vector<std::string> faults;
  CheckTables(world, faults);
  EXPECT_EQ(faults, std::vector<std::string>());

  engine::WriteFile(data.path / "streaming/GLD/GLD_OrderBuyer.json", R"([
{"m_buyer": "txt_client", "m_tier": 0}, {"m_buyer": "txt_buyer_cat", "m_tier": 1}, {"m_buyer": "txt_buyer_cat", "m_tier": 2},
{"m_buyer": "txt_buyer_cat", "m_tier": 3}, {"m_buyer": "txt_buyer_cat", "m_tier": 4}, {"m_buyer": "txt_buyer_cat", "m_tier": 5},
{"m_buyer": "txt_buyer_ghost", "m_tier": 1, "m_teir": 2}
])");
  CheckTables(world, faults);
  EXPECT_EQ(faults, (std::vector<std::string>{"streaming/GLD/GLD_OrderBuyer.json:4: unknown key \"m_teir\"",
                                              "streaming/GLD/GLD_OrderBuyer.json:4: no text txt_buyer_ghost"}));
  world.assets = &assets;
}

TEST_F(PlayerGame, OnlyVideosOpenACategoryWhereNothingIsFreeOrHasAPriceOfItsOwn) {
  const TemporaryFolder data;
  engine::WriteFile(data.path / "streaming/GLD/GLD_ListOfItems.json", R"([
{"m_itemID": "star", "m_isRVLocked": true}, {"m_itemID": "moon", "m_isRVLocked": true}, {"m_itemID": "dots"}
])");
  engine::Assets copy(data.path);
  world.assets = &copy;
  const struct {
    const char* category;
    std::vector<std::string> items;
    bool isLocked;
  } cases[] = {
      {"spe", {"star", "moon"}, true},
      {"spe", {"star", "dots"}, false},
      {"spe", {"star", "not in the table"}, false},
      {"customs_drawn", {"star"}, false},
  };
  for (const auto& [category, items, isLocked] : cases)
    EXPECT_EQ(Get<GLD_ListOfItemsConfig>().CheckIsLockedCategory(category, items), isLocked) << items.back();
  world.assets = &assets;
}

TEST_F(PlayerGame, RivalsStandInTheOrderOfTheirFameAndOnlyOnce) {
  for (const int rank : {1, 5, 6, 14, 15}) {
    const auto names = Get<GLD_LeaderBoardNpcConfig>().GetRankNpcNames(rank);
    EXPECT_EQ(names.size(), 14u);
    EXPECT_EQ(std::ranges::count(names, "You"), rank <= 14) << rank;
    EXPECT_EQ(std::set(names.begin(), names.end()).size(), 14u);
    int tier = 1;
    for (const std::string& name : names) {
      if (name == "You") continue;
      EXPECT_GE(Get<GLD_LeaderBoardNpcConfig>().GetTierByName(name), tier) << name;
      tier = Get<GLD_LeaderBoardNpcConfig>().GetTierByName(name);
    }
  }
}

TEST_F(PlayerGame, TablesAnswerWhatTheyAreAskedAlsoPastTheirEnd) {
  using Names = std::vector<std::string>;
  const auto& cities = Get<GLD_CityConfig>();
  EXPECT_EQ(cities.GetCities({1}).front(), "Lisbon");
  EXPECT_EQ(cities.GetCities({1}, {"Lisbon"}).size() + 1, cities.GetCities({1}).size());
  EXPECT_EQ(cities.GetCities({99}), Names());
  const auto& shows = Get<GLD_FashionShowConfigData>();
  EXPECT_EQ(shows.GetAvaliableFashionGLD(3, {}).size(), 1u);
  EXPECT_TRUE(shows.GetAvaliableFashionGLD(3, {"Random"}).empty());
  EXPECT_EQ(Get<GLD_PlayerLvToCountConfig>().GetPlayerModelCountByLevel(2), 3);
  EXPECT_EQ(Get<GLD_PlayerLevelModelCountConfig>().GetPlayerModelCountByLevel(2), 1);
  EXPECT_FALSE(Get<GLD_LevelsConfig>().IsMaxLevel(1));
  EXPECT_TRUE(Get<GLD_LevelsConfig>().IsMaxLevel(999));
  EXPECT_EQ(Get<GLD_RankConfig>().CalculateCoinCount(7, 1), 225 + 67);
  EXPECT_EQ(Get<GLD_RankConfig>().CalculateCoinCount(7, 11), 0);
  EXPECT_EQ(Get<GLD_FashionRentCostConfig>().GetRentCost("something new"), 25);
}

TEST_F(PlayerGame, BetterRanksPayMoreAndSoDoHigherLevels) {
  const auto& coins = Get<GLD_LeaderBoardBaseCoinConfig>();
  EXPECT_EQ(coins.CalculateCoinCount(1, 1), 225);
  EXPECT_EQ(coins.CalculateCoinCount(7, 1), 225 + 67);
  EXPECT_GT(coins.CalculateCoinCount(7, 1), coins.CalculateCoinCount(7, 2));
  EXPECT_EQ(coins.CalculateCoinCount(7, 11), 0);
}

}  // namespace
}  // namespace game
