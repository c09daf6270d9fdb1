// What the player earns: ranks and their coins, daily gifts, and orders.
#pragma once

#include "engine/device/Random.h"
#include "game/Fwd.h"
#include "studio/core/Table.h"

namespace game {

using studio::Table;

struct GLD_LeaderBoardData {
  static constexpr std::string_view file = "GLD_LeaderBoard";
  int m_level = 0;
  std::vector<float> m_chanceToWin;  // of rank 1, 2, 3 ...
  FIELDS(GLD_LeaderBoardData, m_level, m_chanceToWin)
};

class GLD_LeaderBoardConfig : public Table<GLD_LeaderBoardData> {
 public:
  int GetMyRank(int level) const;  // by chance

 private:
  Inject<engine::Random> random_;
};

struct GLD_LeaderBoardBaseCoinData {
  static constexpr std::string_view file = "GLD_LeaderBoardBaseCoin";
  int m_index = 0;  // the rank
  int m_baseCoin = 0;
  FIELDS(GLD_LeaderBoardBaseCoinData, m_index, m_baseCoin)
};

class GLD_LeaderBoardBaseCoinConfig : public Table<GLD_LeaderBoardBaseCoinData> {
 public:
  int CalculateCoinCount(int level, int rank) const;  // 5 % more with each level
};

// The same coins by level, with a factor for each rank that nobody applies yet.
struct GLD_RankToFactor {
  int m_index = 0;  // the rank
  float m_factor = 0;
  FIELDS(GLD_RankToFactor, m_index, m_factor)
};
struct GLD_RankItem {
  static constexpr std::string_view file = "GLD_Rank";
  int m_level = 0;
  std::vector<GLD_RankToFactor> m_factorList;
  FIELDS(GLD_RankItem, m_level, m_factorList)
};
struct GLD_RankBaseCoin {
  static constexpr std::string_view file = "GLD_BaseCoin";
  int m_index = 0, m_coin = 0;
  FIELDS(GLD_RankBaseCoin, m_index, m_coin)
};
using GLD_RankBaseCoinConfig = Table<GLD_RankBaseCoin>;

class GLD_RankConfig : public Table<GLD_RankItem> {
 public:
  int CalculateCoinCount(int level, int rank) const;  // 0 where the level has no factor for that rank

 private:
  Inject<GLD_RankBaseCoinConfig> coins_;
};

struct GLD_LeaderBoardNpcData {
  static constexpr std::string_view file = "GLD_LeaderBoardNpcName";
  int m_no = 0;
  std::string m_name;
  int m_tier = 0;  // 1 or 2
  FIELDS(GLD_LeaderBoardNpcData, m_no, m_name, m_tier)
};

class GLD_LeaderBoardNpcConfig : public Table<GLD_LeaderBoardNpcData> {
 public:
  static constexpr int places = 14;
  static constexpr const char* player = "You";

  std::vector<std::string> GetNpcNamesByTiers(int tier) const;
  int GetTierByName(const std::string& name) const;  // 3 for strangers
  // Who stands at each place, from the first: the player and labels that are each there once, the famous ones on top.
  std::vector<std::string> GetRankNpcNames(int myRank) const;

 private:
  Inject<engine::Random> random_;
};

struct GLD_DailyGift {
  static constexpr std::string_view file = "GLD_DailyGift";
  int m_day = 1;
  int m_rewardValue = 50, m_weekMultiplier = 10;
  FIELDS(GLD_DailyGift, m_day, m_rewardValue, m_weekMultiplier)

  int CoinsIn(int week) const { return m_rewardValue + week * m_weekMultiplier; }
};
using GLD_DailyGiftConfig = Table<GLD_DailyGift>;  // a row a day

// The goals of the achievements.
struct GLD_AchievementsConfigItemData {
  static constexpr std::string_view file = "GLD_Achievement";
  int level = 0;  // 1 to 3
  int type = 0;   // 1 to 15: three in a row are one achievement
  int event_count = 0, reward_count = 0;
  FIELDS(GLD_AchievementsConfigItemData, level, type, event_count, reward_count)
};
using GLD_AchievementConfigData = Table<GLD_AchievementsConfigItemData>;

// The orders that a show brings: four at once, two some minutes later and one on the next morning.
struct GLD_OrderData {
  static constexpr std::string_view file = "GLD_Order";
  int m_userLevel = 0, m_showNo = 0;
  int m_totalOrder = 0, m_totalOrderRandom = 0, m_totalImmediate = 0;
  int m_immediate1 = 0, m_immediate2 = 0, m_immediate3 = 0, m_immediate4 = 0;  // coins
  int m_timeForLaterOrder = 0;                                                 // minutes
  int m_later1 = 0, m_later2 = 0, m_nextDayTotal = 0;                          // coins
  float m_timeFactor = 0;                                                      // seconds a coin
  std::vector<int> m_tier;                                                     // of buyers
  FIELDS(GLD_OrderData, m_userLevel, m_showNo, m_totalOrder, m_totalOrderRandom, m_totalImmediate, m_immediate1,
         m_immediate2, m_immediate3, m_immediate4, m_timeForLaterOrder, m_later1, m_later2, m_nextDayTotal,
         m_timeFactor, m_tier)
};

class GLD_OrderConfig : public Table<GLD_OrderData> {
 public:
  const GLD_OrderData& GetOrderDataByNum(int showNo) const { return FindOrLast(&GLD_OrderData::m_showNo, showNo); }
};

struct GLD_OrderBuyer {
  static constexpr std::string_view file = "GLD_OrderBuyer";
  std::string m_buyer;  // key of the name
  int m_tier = 0;
  FIELDS(GLD_OrderBuyer, m_buyer, m_tier)
};

class GLD_OrderBuyerConfig : public Table<GLD_OrderBuyer> {
 public:
  std::string GetBuyerName(const std::vector<int>& tiers) const;  // one by chance; empty when there is none

 private:
  Inject<engine::Random> random_;
};

}  // namespace game
