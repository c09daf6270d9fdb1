#include "game/fashionshow/preparation/Casting.h"

namespace game {
namespace {

bool Has(std::string_view id, std::string_view word) {
  return id.find(word) != std::string_view::npos;
}

std::vector<std::string> Designs(const FashionShowData& show) {
  std::vector<std::string> designs;
  for (int slot = 0; slot < show.m_customFashionCount; ++slot)
    if (const std::string design = show.GetCustomFashionID(slot); !design.empty()) designs.push_back(design);
  return designs;
}

}  // namespace

bool IsBonusSlot(const FashionShowData& show, int slot) {
  return show.m_hasBonus && !show.m_bonusDressID.empty() && slot == show.m_customFashionCount - 1;
}

bool IsReadyToCast(const FashionShowData& show) {
  for (int slot = 0; slot < show.m_customFashionCount; ++slot)
    if (show.GetCustomFashionID(slot).empty() && !IsBonusSlot(show, slot)) return false;
  return true;
}

// ---------------------------------------------------------------- designs that have gone

void ForgetLostDesigns(FashionShowData& show, const std::function<bool(const std::string&)>& exists) {
  engine::OrderedMap<std::string, std::string> kept;
  for (const auto& [slot, design] : show.m_fashionIndexToIDDic)
    if (exists(design)) kept[slot] = design;
  show.m_fashionIndexToIDDic = std::move(kept);
}

void KeepModels(FashionShowData& show) {
  const std::vector<std::string> designs = Designs(show);
  const auto hired = std::exchange(show.m_characterModelDataDic, {});
  std::vector<std::pair<std::string, CharacterModelsData>> free;
  for (const auto& [design, model] : hired)
    if (std::ranges::count(designs, design))
      show.m_characterModelDataDic[design] = model;
    else
      free.emplace_back(design, model);
  for (const std::string& design : designs) {
    if (free.empty()) return;
    if (show.IsHiredModel(design)) continue;
    auto& [before, model] = free.front();
    std::ranges::replace(model.m_dressID, before, design);
    show.m_characterModelDataDic[design] = std::move(model);
    free.erase(free.begin());
  }
}

// ---------------------------------------------------------------- what is rented

Categories CategoriesToRent(const studio::PavoAssetConfigHolder& wardrobe, const std::string& design) {
  static const studio::PavoDressCategoryHolder unknown;
  const studio::PavoDressItemHolder* garment = wardrobe.GetItemHolder(design);
  Categories found;
  for (const std::string& id : (garment ? *garment->category : unknown).goesWith)
    if (const auto* category = wardrobe.GetCategoryHolder(id)) found.push_back(category);
  return found;
}

int RentCost(const FashionShowData& show, const CharacterModelsData& model, const GLD_FashionRentCostConfig& costs) {
  int coins = 0;
  for (const std::string& id : model.m_dressID)
    if (Has(id, "_") && !Has(id, "diy") && !std::ranges::count(show.m_rendDressIds, id)) coins += costs.GetRentCost(id);
  return coins;
}

void MarkAsRented(FashionShowData& show, const CharacterModelsData& model) {
  for (const std::string& id : model.m_dressID)
    if (!std::ranges::count(show.m_rendDressIds, id)) show.m_rendDressIds.push_back(id);
}

}  // namespace game
