#include "game/player/Achievements.h"

namespace game {
namespace {

struct Family {
  const char* key;
  std::array<const char*, 3> names;
  std::array<int, 3> goals;
};
// In the order of Achievement.
constexpr Family families[] = {
    {"achievement_fashiondesigner", {"FashionDesignerI", "FashionDesignerII", "FashionDesignerIII"}, {2, 12, 40}},
    {"achievement_showexpert", {"ShowExpertI", "ShowExpertII", "ShowExpertIII"}, {2, 10, 25}},
    {"achievement_orderscollector", {"OrderCollectorI", "OrderCollectorII", "OrderCollectorIII"}, {10, 80, 250}},
    {"achievement_buildinganvestra", {"VestraBuilderI", "VestraBuilderII", "VestraBuilderIII"}, {2, 5, 11}},
    {"achievement_materialbuyer", {"MaterialBuyerI", "MaterialBuyerII", "MaterialBuyerIII"}, {10, 60, 200}},
};

}  // namespace

void GameCenterData::AddUserData(Achievement achievement, int count) {
  const Family& family = families[static_cast<std::size_t>(achievement)];
  for (std::size_t i = 0; i < family.goals.size() && count >= family.goals[i]; ++i) {
    std::vector<int>& told = _data.m_CountData[family.key];
    if (std::ranges::count(told, family.goals[i])) continue;
    told.push_back(family.goals[i]);
    Save();
    reached_->Dispatch(family.names[i]);
  }
}

void GameCenterData::ReportAgain() {
  for (const Family& family : families)
    if (const std::vector<int>* told = _data.m_CountData.Find(family.key))
      for (std::size_t i = 0; i < family.goals.size(); ++i)
        if (std::ranges::count(*told, family.goals[i])) reached_->Dispatch(family.names[i]);
}

}  // namespace game
