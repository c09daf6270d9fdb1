#include "game/tables/RewardTables.h"

#include "framework/util/Collections.h"

namespace game {
namespace {

int CoinsAtLevel(int base, int level) {
  return base + static_cast<int>(base * (level - 1) * 0.05);
}

}  // namespace

int GLD_LeaderBoardConfig::GetMyRank(int level) const {
  const float drawn = random_->Float(0, 1);
  const GLD_LeaderBoardData* row = Find(&GLD_LeaderBoardData::m_level, level);
  if (!row) return 1;
  float sum = 0;
  for (std::size_t i = 0; i < row->m_chanceToWin.size(); ++i)
    if (sum += row->m_chanceToWin[i]; drawn < sum) return static_cast<int>(i) + 1;
  return 1;
}

int GLD_LeaderBoardBaseCoinConfig::CalculateCoinCount(int level, int rank) const {
  const GLD_LeaderBoardBaseCoinData* row = Find(&GLD_LeaderBoardBaseCoinData::m_index, rank);
  return row ? CoinsAtLevel(row->m_baseCoin, level) : 0;
}

int GLD_RankConfig::CalculateCoinCount(int level, int rank) const {
  const GLD_RankBaseCoin* coins = coins_->Find(&GLD_RankBaseCoin::m_index, rank);
  const GLD_RankItem* row = Find(&GLD_RankItem::m_level, level);
  const bool hasFactor = row && std::ranges::count(row->m_factorList, rank, &GLD_RankToFactor::m_index) > 0;
  return coins && hasFactor ? CoinsAtLevel(coins->m_coin, level) : 0;
}

std::vector<std::string> GLD_LeaderBoardNpcConfig::GetNpcNamesByTiers(int tier) const {
  std::vector<std::string> names;
  for (const GLD_LeaderBoardNpcData& row : Rows())
    if (row.m_tier == tier) names.push_back(row.m_name);
  return names;
}

int GLD_LeaderBoardNpcConfig::GetTierByName(const std::string& name) const {
  const GLD_LeaderBoardNpcData* row = Find(&GLD_LeaderBoardNpcData::m_name, name);
  return row ? row->m_tier : 3;
}

std::vector<std::string> GLD_LeaderBoardNpcConfig::GetRankNpcNames(int myRank) const {
  std::vector<std::string> famous = GetNpcNamesByTiers(1), others = GetNpcNamesByTiers(2), names;
  const int top = random_->Integer(4, 6) + (myRank < 6 ? 1 : 0);
  for (int place = 1; place <= places; ++place) {
    auto& wanted = place <= top ? famous : others;
    auto& pool = wanted.empty() ? (place <= top ? others : famous) : wanted;
    names.push_back(place == myRank ? player
                    : pool.empty()  ? std::string()
                                    : framework::TakeRandomItem(pool, *random_));
  }
  return names;
}

std::string GLD_OrderBuyerConfig::GetBuyerName(const std::vector<int>& tiers) const {
  std::vector<std::string> names;
  for (const GLD_OrderBuyer& row : Rows())
    if (std::ranges::count(tiers, row.m_tier)) names.push_back(row.m_buyer);
  return names.empty() ? std::string() : framework::GetRandomItem(names, *random_);
}

}  // namespace game
