#include "framework/online/economy/Inventory.h"

namespace framework {
namespace {

template <class Items>
auto* Find(Items& items, std::string_view itemConfigId) {
  const auto found = std::ranges::find(items, itemConfigId, &ItemData::itemConfigId);
  return found == items.end() ? nullptr : &*found;
}

}  // namespace

int InventoryStateModel::GetIndex(std::string_view itemConfigId) const {
  const ItemData* item = Find(_data.items, itemConfigId);
  return item ? static_cast<int>(item - _data.items.data()) : -1;
}

std::optional<ItemData> InventoryStateModel::GetItem(std::string_view itemConfigId) const {
  const ItemData* item = Find(_data.items, itemConfigId);
  return item ? std::optional(*item) : std::nullopt;
}

int InventoryStateModel::GetQuantity(std::string_view itemConfigId) const {
  const ItemData* item = Find(_data.items, itemConfigId);
  return item ? item->quantity : 0;
}

bool InventoryStateModel::ItemInUse(std::string_view itemConfigId) const {
  const ItemData* item = Find(_data.items, itemConfigId);
  return item && item->inUse;
}

std::vector<ItemData> InventoryStateModel::GetItemsInUse() const {
  auto items = _data.items;
  std::erase_if(items, [](const ItemData& item) { return !item.inUse; });
  return items;
}

ItemData* InventoryStateModel::FindOrCreate(std::string_view itemConfigId) {
  if (ItemData* item = Find(_data.items, itemConfigId)) return item;
  const auto config = itemConfigModel_->GetItem(itemConfigId);
  if (!config) return engine::Error("Attempted to access non existing item config"), nullptr;
  return &_data.items.emplace_back(ItemData{.itemConfigId = config->id, .category = config->category});
}

bool InventoryStateModel::IncreaseQuantity(std::string_view itemConfigId, int amount) {
  ItemData* item = FindOrCreate(itemConfigId);
  return item && Store(item->quantity, Plus(item->quantity, amount));
}

bool InventoryStateModel::SetQuantity(std::string_view itemConfigId, int amount) {
  ItemData* item = FindOrCreate(itemConfigId);
  return item && Store(item->quantity, amount);
}

bool InventoryStateModel::DecreaseQuantity(std::string_view itemConfigId, int amount) {
  if (ItemData* item = Find(_data.items, itemConfigId); item && item->quantity < amount) {
    engine::Warn("Tried to decrease {} by {} when only {} are available", itemConfigId, amount, item->quantity);
  } else if (item) {
    item->quantity -= amount;
  }
  return Save();
}

bool InventoryStateModel::SetItemUsability(std::string_view itemConfigId, bool isUsable) {
  ItemData* item = Find(_data.items, itemConfigId);
  return item && Store(item->inUse, isUsable);
}

bool InventoryStateModel::SetAllItemsUnUsed() {
  for (ItemData& item : _data.items) item.inUse = false;
  return Save();
}

}  // namespace framework
