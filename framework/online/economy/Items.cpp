#include "framework/online/economy/Items.h"

#include "framework/data/Sorted.h"
#include "framework/online/economy/Currency.h"

namespace framework {

std::optional<ItemConfigData> ItemConfigModel::GetItem(std::string_view itemId) const {
  const ItemConfigData* item = FindById(_configs, itemId);
  return item ? std::optional(*item) : std::nullopt;
}

std::vector<ItemConfigData> ItemConfigModel::GetAllItems() const {
  return SortedBy(&ItemConfigData::index, _configs);
}

std::optional<AssetData> ItemConfigModel::GetAsset(std::string_view itemId, std::string_view assetId) const {
  const auto& assets = GetAssets(itemId);
  const auto found = std::ranges::find(assets, assetId, &AssetData::id);
  return found == assets.end() ? std::nullopt : std::optional(*found);
}

std::vector<AssetData> ItemConfigModel::GetAssets(std::string_view itemId, AssetType assetType) const {
  auto assets = GetAssets(itemId);
  std::erase_if(assets, [&](const AssetData& asset) { return asset.assetType != assetType; });
  return assets;
}

GameElementData ItemConfigModel::ToGameElement(const ItemConfigData& item) {
  if (item.itemType == ItemType::PackCost) return GameElementData::CreateCurrency(CurrenciesType::soft, 0);
  if (item.itemType == ItemType::Currency) return {GameElementType::Currency, item.itemTypeKey, item.quantity};
  return GameElementData::CreateItem(item.id, item.quantity);
}

}  // namespace framework
