// What garments are made of and who makes them.
#pragma once

#include "game/Fwd.h"
#include "studio/core/Localization.h"
#include "studio/core/Table.h"
#include "studio/ui/Locks.h"

namespace game {

using studio::Table;

// Whatever can be put on a garment, with its price or the video that opens it.
struct GLD_ListOfItemData {
  static constexpr std::string_view file = "GLD_ListOfItems";
  std::string m_itemID, m_category;
  int m_costCoins = 0;
  bool m_isRVLocked = false;
  FIELDS(GLD_ListOfItemData, m_itemID, m_category, m_costCoins, m_isRVLocked)

  studio::PavoLockableItemData GetLockData() const {
    using enum studio::PavoLockType;
    return {.itemId = m_itemID, .price = m_costCoins, .lockType = m_isRVLocked && m_costCoins == 0 ? RV : Non};
  }
};

class GLD_ListOfItemsConfig : public Table<GLD_ListOfItemData> {
 public:
  const GLD_ListOfItemData* GetGLD_ListOfItemData(const std::string& id) const {
    return Find(&GLD_ListOfItemData::m_itemID, id);
  }
  // For the lock on an item's button. One without a row is free.
  studio::PavoLockableItemData GetLockData(const std::string& id) const {
    const GLD_ListOfItemData* row = GetGLD_ListOfItemData(id);
    return row ? row->GetLockData() : studio::PavoLockableItemData{.itemId = id};
  }
  // Whether only videos open the items of a category, so that its tab gets a lock, too. Players' own never have one.
  bool CheckIsLockedCategory(std::string_view category, const std::vector<std::string>& items) const;
};

struct GLD_ListOfMakerItem {
  static constexpr std::string_view file = "GLD_ListOfMaker";
  int m_num = 0;
  std::string m_outfitType;
  std::string m_dressID;      // key of what the garment is called
  std::string m_nameOfMaker;  // the garment
  FIELDS(GLD_ListOfMakerItem, m_num, m_outfitType, m_dressID, m_nameOfMaker)
};

class GLD_ListOfMakerConfig : public Table<GLD_ListOfMakerItem> {
 public:
  std::string GetDrssDesByDressName(const std::string& dressName) const {
    const GLD_ListOfMakerItem* row = Find(&GLD_ListOfMakerItem::m_nameOfMaker, dressName);
    return row ? texts_->Get(row->m_dressID) : std::string();
  }

 private:
  Inject<studio::PavoLocalization> texts_;
};

struct GLD_DressToMakerIDData {
  static constexpr std::string_view file = "GLD_DressToMakerIdConfig";
  std::string m_dressID;
  int m_makerID = 0, m_buildID = 0;
  FIELDS(GLD_DressToMakerIDData, m_dressID, m_makerID, m_buildID)
};

class GLD_DressToMakerIDConfig : public Table<GLD_DressToMakerIDData> {
 public:
  std::string GetDressIDByMakerID(int makerID) const {
    const GLD_DressToMakerIDData* row = Find(&GLD_DressToMakerIDData::m_makerID, makerID);
    return row ? row->m_dressID : std::string();
  }
};

// What it costs to rent a garment for a model.
struct GLD_FashionRentCostData {
  static constexpr std::string_view file = "GLD_FashionRentCost";
  std::string m_dressID;
  int m_rentCost = 25;
  FIELDS(GLD_FashionRentCostData, m_dressID, m_rentCost)
};

class GLD_FashionRentCostConfig : public Table<GLD_FashionRentCostData> {
 public:
  int GetRentCost(const std::string& dressID) const {
    const GLD_FashionRentCostData* row = Find(&GLD_FashionRentCostData::m_dressID, dressID);
    return row ? row->m_rentCost : GLD_FashionRentCostData().m_rentCost;
  }
};

}  // namespace game
