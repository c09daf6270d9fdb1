#include "game/tables/ShowTables.h"

namespace game {

std::vector<GLD_PlayerLvToCountData> GLD_PlayerLvToCountConfig::GetPlayerLvToCountDataByLevel(int level) const {
  std::vector<GLD_PlayerLvToCountData> shows;
  std::ranges::copy_if(Rows(), std::back_inserter(shows),
                       [&](const GLD_PlayerLvToCountData& row) { return row.m_playerLevel == level; });
  return shows;
}

std::vector<GLD_FashionShowData> GLD_FashionShowConfigData::GetAvaliableFashionGLD(
    int level, const std::vector<std::string>& cities) const {
  std::vector<GLD_FashionShowData> shows;
  std::ranges::copy_if(Rows(), std::back_inserter(shows), [&](const GLD_FashionShowData& row) {
    return row.m_level == level && !std::ranges::count(cities, row.m_city);
  });
  return shows;
}

std::vector<std::string> GLD_CityConfig::GetCities(const std::vector<int>& tiers,
                                                   const std::vector<std::string>& without) const {
  std::vector<std::string> names;
  for (const GLD_City& city : Rows())
    if (std::ranges::count(tiers, city.m_cityTier) && !std::ranges::count(without, city.m_cityNodeName))
      names.push_back(city.m_cityNodeName);
  return names;
}

}  // namespace game
