// What garments are made of and who makes them.
#pragma once

#include "game/Fwd.h"
#include "studio/core/Localization.h"
#include "studio/core/Table.h"

namespace game {

using studio::Table;

// Whatever can be put on a garment, with its price or the video that opens it.
struct GLD_ListOfItemData {
  static constexpr std::string_view file = "GLD_ListOfItems";
  std::string m_itemID, m_category;
  int m_costCoins = 0;
  bool m_isRVLocked = false;
  FIELDS(GLD_ListOfItemData, m_itemID, m_category, m_costCoins, m_isRVLocked)
};

class GLD_ListOfItemsConfig : public Table<GLD_ListOfItemData> {
 public:
  const GLD_ListOfItemData* GetGLD_ListOfItemData(const std::string& id) const {
    return Find(&GLD_ListOfItemData::m_itemID, id);
  }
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

}  // namespace game
