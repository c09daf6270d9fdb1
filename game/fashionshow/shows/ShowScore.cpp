#include "game/fashionshow/shows/ShowScore.h"

namespace game {

int ShowScore::Scaled(int points) const {
  const float factor = static_cast<float>(levels_->GetLevel()) * 0.1f + 1;
  return static_cast<int>(factor * static_cast<float>(points));
}

int ShowScore::GetBaseScore(const FashionShowData& show) const {
  return Scaled(static_cast<int>(show.m_diyList.size()) * 15);
}

int ShowScore::GetModelScore(const FashionShowData& show) const {
  int points = 0;
  for (const auto& [design, model] : show.m_characterModelDataDic)
    points += model.m_score + model.GetNewDressCount() * model.m_score / 2;
  return Scaled(points);
}

int ShowScore::GetBonusScore(const FashionShowData& show) const {
  return show.m_hasBonus && show.m_fashionIndexToIDDic.Size() == show.m_diyList.size() ? Scaled(40) : 0;
}

int ShowScore::GetTrendyScore(const FashionShowData& show) const {
  return IsInFashion(show) ? Scaled(10) : 0;
}

// The garment in fashion has its cloth or its ornament, or the model in fashion is there.
bool ShowScore::IsInFashion(const FashionShowData& show) const {
  const FashionTrendyData& trend = show.m_trendyData;
  for (const auto& [slot, id] : show.m_fashionIndexToIDDic) {
    const studio::DIYCustomizedDressData* design = designs_->GetDressData(id);
    if (!design || design->LinkedDressItemId.find(trend.m_dressID) == std::string::npos) continue;
    if (design->m_materialID == trend.m_fabricId ||
        std::ranges::count(design->DecorationDatas, trend.m_decorationID, &studio::DIYCustomizedDecorationData::ID))
      return true;
  }
  return show.IsHiredModel(trend.m_modelRoleDB);
}

}  // namespace game
