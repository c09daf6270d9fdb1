#include "game/tables/ItemTables.h"

namespace game {

bool GLD_ListOfItemsConfig::CheckIsLockedCategory(std::string_view category,
                                                  const std::vector<std::string>& items) const {
  return category.find("customs") == category.npos && std::ranges::all_of(items, [this](const std::string& id) {
           const GLD_ListOfItemData* row = GetGLD_ListOfItemData(id);
           return row && row->m_isRVLocked;
         });
}

}  // namespace game
