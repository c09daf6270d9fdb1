// What the player has paid for or watched a video for in each scene of this run: it is open there until the scene
// closes it again.
#pragma once

#include "game/tables/ItemTables.h"
#include "studio/core/GlobalData.h"
#include "studio/ui/Locks.h"

namespace game {

class GameSceneItemStateModel : public studio::IPavoLockStateModel {
 public:
  static constexpr std::size_t enough = 400;  // who has opened so many gets the rest, too

  void SetCurrSceneId(studio::PavoSceneID scene) { scene_ = scene; }  // none: everything is locked

  void TempUnlockItem(const std::string& id) override;
  bool IsTempUnlocked(const std::string& id) const override;
  void PurchaseItem(const std::string& id) override { TempUnlockItem(id); }
  bool IsItemPurchased(const std::string& id) const override { return IsTempUnlocked(id); }
  void ClearTempUnlockFlags() override { unlocked_.erase(scene_); }
  void ClearRVUnlockFlags();  // what was paid for stays

  std::vector<std::string> GetPurchesList() const;
  void RemovePurchesList(const std::vector<std::string>& ids);

 private:
  Inject<GLD_ListOfItemsConfig> items_;
  Inject<studio::UpdateRvStatusSignal> refresh_;
  studio::PavoSceneID scene_ = studio::PavoSceneID::None;
  std::map<studio::PavoSceneID, std::set<std::string>> unlocked_;
};

}  // namespace game
