// What the player can own, buy or collect: the rows of "item_config", which only the game server changes. An id that no
// row has answers with nothing.
#pragma once

#include "framework/data/Elements.h"
#include "framework/data/Models.h"

namespace framework {

// A reward is an item that holds others, such as a surprise box; a pack cost only carries the price of a pack.
enum class ItemType { Item, Currency, Reward, PackCost };
ENUM_NAMES(ItemType, Item, Currency, Reward, PackCost)

struct ItemConfigData {
  static constexpr std::string_view GetTableName() { return "item_config"; }
  const std::string& GetId() const { return id; }

  std::string id, name;
  int quantity = 1;  // that one purchase gives
  std::string category;
  int index = 1;  // its place in lists
  std::string currencyKey;
  ItemType itemType = ItemType::Item;
  std::string itemTypeKey;  // which currency it is, or which reward it holds
  std::vector<GameElementData> costs, alternativeCosts;
  std::vector<GameElementData> restrictions;  // who may buy it
  std::vector<AssetData> assets;
  std::vector<GenericPropertyData> properties;
  FIELDS(ItemConfigData, id, name, quantity, category, index, currencyKey, itemType, itemTypeKey, costs,
         alternativeCosts, restrictions, assets, properties)
};

class ItemConfigModel : public ConfigModel<ItemConfigData> {
 public:
  std::optional<ItemConfigData> GetItem(std::string_view itemId) const;
  std::vector<ItemConfigData> GetAllItems() const;  // by their index
  template <class Category>
  std::vector<ItemConfigData> GetItemsByCategory(Category category) const {
    auto items = GetAllItems();
    std::erase_if(items, [&](const ItemConfigData& item) { return item.category != engine::NameOf(category); });
    return items;
  }

  const std::string& GetName(std::string_view itemId) const { return Find(itemId).name; }
  int GetQuantity(std::string_view itemId) const { return Find(itemId).quantity; }
  const std::string& GetCategory(std::string_view itemId) const { return Find(itemId).category; }
  int GetIndex(std::string_view itemId) const { return Find(itemId).index; }
  const std::string& GetCurrencyKey(std::string_view itemId) const { return Find(itemId).currencyKey; }
  ItemType GetItemType(std::string_view itemId) const { return Find(itemId).itemType; }
  const std::string& GetItemTypeKey(std::string_view itemId) const { return Find(itemId).itemTypeKey; }
  const std::vector<GameElementData>& GetCosts(std::string_view itemId) const { return Find(itemId).costs; }
  const std::vector<GameElementData>& GetAlternativeCosts(std::string_view itemId) const {
    return Find(itemId).alternativeCosts;
  }
  const std::vector<GameElementData>& GetRestrictions(std::string_view itemId) const {
    return Find(itemId).restrictions;
  }
  const std::vector<AssetData>& GetAssets(std::string_view itemId) const { return Find(itemId).assets; }
  const std::vector<GenericPropertyData>& GetProperties(std::string_view itemId) const {
    return Find(itemId).properties;
  }
  std::optional<AssetData> GetAsset(std::string_view itemId, std::string_view assetId) const;
  std::vector<AssetData> GetAssets(std::string_view itemId, AssetType assetType) const;

  static bool HasAnyCosts(const ItemConfigData& item) { return !item.costs.empty() || !item.alternativeCosts.empty(); }
  static GameElementData ToGameElement(const ItemConfigData& item);  // what the player gets for it
};

}  // namespace framework
