// What is saved of clothes: who wears what, and which ones were bought.
#pragma once

#include "studio/ui/Locks.h"

namespace studio {

struct PavoDressStateData : PavoLockableStateData {
  static constexpr std::string_view GetStateName() { return "pavoDressState"; }

  engine::OrderedMap<std::string, std::vector<std::string>> roleDressItemIds;  // by role, as PavoRoleControl names it
  FIELDS_AFTER(PavoLockableStateData, PavoDressStateData, roleDressItemIds)
};

class PavoDressStateModel : public PavoLockableStateModel<PavoDressStateData> {
 public:
  // Saved at once.
  void UpdateRoleDressItems(const std::string& role, std::vector<std::string> dressItemIds) {
    Store(_data.roleDressItemIds[role], std::move(dressItemIds));
  }
  std::vector<std::string> GetRoleDressItems(const std::string& role) const {  // none of somebody who was never dressed
    const auto* found = _data.roleDressItemIds.Find(role);
    return found ? *found : std::vector<std::string>();
  }

  std::vector<std::string> GetPurchesList() const { return GetTempUnlockedItemIdSet(); }  // opened for a time
  void RemovePurchesList(const std::vector<std::string>& ids) {  // and whatever was bought of it
    for (const std::string& id : ids) RemovePurchaseItem(id), RemoveTempUnlockedItem(id);
  }
};

}  // namespace studio
