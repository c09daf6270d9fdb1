// What the player owns: an entry for each item that was ever received, even when none of it is left.
#pragma once

#include "framework/online/economy/Items.h"

namespace framework {

struct ItemData {
  std::string itemConfigId;
  int quantity = 0;
  std::string category;
  bool inUse = false;  // such as the level that an upgrade has reached
  std::vector<GenericPropertyData> properties;
  FIELDS(ItemData, itemConfigId, quantity, category, inUse, properties)
};

struct InventoryStateData {
  static constexpr std::string_view GetStateName() { return "inventoryState"; }
  std::vector<ItemData> items;  // in the order in which they came
  FIELDS(InventoryStateData, items)
};

class InventoryStateModel : public StateModel<InventoryStateData> {
 public:
  int ItemsCount() const { return static_cast<int>(_data.items.size()); }
  int GetIndex(std::string_view itemConfigId) const;  // -1 when there is none
  int GetIndex(const ItemData& item) const { return GetIndex(item.itemConfigId); }
  std::optional<ItemData> GetItem(std::string_view itemConfigId) const;
  bool HasItem(std::string_view itemConfigId) const { return GetIndex(itemConfigId) >= 0; }
  int GetQuantity(std::string_view itemConfigId) const;
  bool ItemInUse(std::string_view itemConfigId) const;
  std::vector<ItemData> GetItemsInUse() const;
  template <class Category>
  std::vector<ItemData> GetItemsByCategory(Category category) const {
    auto items = _data.items;
    std::erase_if(items, [&](const ItemData& item) { return item.category != engine::NameOf(category); });
    return items;
  }
  bool VerifyRestriction(const GameElementData& restriction) const {
    return restriction.type == GameElementType::Item && GetQuantity(restriction.key) >= restriction.value;
  }

  // All changes are saved at once and answer whether that went well. False also when there is no such item.
  bool IncreaseQuantity(const GameElementData& item) { return IncreaseQuantity(item.key, item.value); }
  bool IncreaseQuantity(std::string_view itemConfigId, int amount);
  bool SetQuantity(std::string_view itemConfigId, int amount);
  bool DecreaseQuantity(std::string_view itemConfigId, int amount);  // all of it, or nothing when there is less
  bool SetItemInUse(std::string_view itemConfigId) { return SetItemUsability(itemConfigId, true); }
  bool SetItemUnUsed(std::string_view itemConfigId) { return SetItemUsability(itemConfigId, false); }
  bool SetItemUsability(std::string_view itemConfigId, bool isUsable);  // others stay in use
  bool SetAllItemsUnUsed();

 private:
  ItemData* FindOrCreate(std::string_view itemConfigId);

  Inject<ItemConfigModel> itemConfigModel_;
};

}  // namespace framework
