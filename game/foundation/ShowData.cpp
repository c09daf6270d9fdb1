#include "game/foundation/ShowData.h"

#include "framework/util/Collections.h"
#include "studio/wardrobe/Catalogue.h"

namespace game {
namespace {

bool Has(std::string_view id, std::string_view word) {
  return id.find(word) != std::string_view::npos;
}

// "basictop" is a top.
bool AreOfOneKind(std::string_view a, std::string_view b) {
  const std::string_view one = studio::KindOf(a), other = studio::KindOf(b);
  return one.ends_with(other) || other.ends_with(one);
}

}  // namespace

// ---------------------------------------------------------------- models

void CharacterModelsData::AddNewDress(const std::string& dressID) {
  if (std::erase(m_dressID, dressID) > 0) return;
  bool replaced = false;
  for (std::string& worn : m_dressID)
    if (AreOfOneKind(worn, dressID)) replaced = true, worn = dressID;
  if (!replaced) m_dressID.push_back(dressID);
}

int CharacterModelsData::GetNewDressCount() const {
  return static_cast<int>(std::ranges::count_if(m_dressID, [](const std::string& id) {
    return !Has(id, "hair") && !Has(id, "diy") && id != "basicpant_001" && id != "basictop_001";
  }));
}

// ---------------------------------------------------------------- designs

void FashionShowData::AddCustomFashionID(const std::string& designID, int fabric, int color) {
  m_fashionIndexToIDDic[std::to_string(m_setCurSelectIndex)] = designID;
  auto info = std::ranges::find(m_fashionInfoDic, designID, &FashionInfo::m_fashionID);
  if (info == m_fashionInfoDic.end()) info = m_fashionInfoDic.insert(info, {designID});
  info->m_materialID = fabric;
  info->m_colorID = color;
}

std::string FashionShowData::GetCustomFashionID(int index) const {
  const std::string* design = m_fashionIndexToIDDic.Find(std::to_string(index));
  return design ? *design : std::string();
}

bool FashionShowData::IsCustomFashionComplete() const {
  for (int i = 0; i < m_customFashionCount; ++i)
    if (GetCustomFashionID(i).empty()) return false;
  return true;
}

// ---------------------------------------------------------------- hiring

bool FashionShowData::IsHiredModel(const CharacterModelsData& model) const {
  return std::ranges::any_of(m_characterModelDataDic,
                             [&](const auto& hired) { return hired.second.m_roleDB.name == model.m_roleDB.name; });
}

void FashionShowData::SetCharacterModelData(const std::string& designID, const CharacterModelsData& model) {
  if (!IsHiredModel(model)) m_characterModelDataDic[designID] = model;
}

void FashionShowData::SetFtueModelDress(engine::Random& random) {
  auto free = m_characterModelDataPool;
  for (const auto& [index, design] : m_fashionIndexToIDDic) {
    if (free.empty()) return;
    CharacterModelsData hired = framework::TakeRandomItem(free, random);
    hired.m_dressID.push_back(design);
    SetCharacterModelData(design, hired);
  }
}

}  // namespace game
