#include "game/tables/ShowTables.h"

namespace game {

std::vector<GLD_PlayerLvToCountData> GLD_PlayerLvToCountConfig::GetPlayerLvToCountDataByLevel(int level) const {
  std::vector<GLD_PlayerLvToCountData> shows;
  std::ranges::copy_if(Rows(), std::back_inserter(shows),
                       [&](const GLD_PlayerLvToCountData& row) { return row.m_playerLevel == level; });
  return shows;
}

}  // namespace game
