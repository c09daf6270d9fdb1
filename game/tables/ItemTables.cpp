#include "game/tables/ItemTables.h"

namespace game {

bool GLD_ListOfItemsConfig::CheckIsLockedCategory(const std::string& category) const {
  return category != "customs" && std::ranges::none_of(Rows(), [&](const GLD_ListOfItemData& item) {
           return item.m_category == category && !item.m_isRVLocked;
         });
}

}  // namespace game
