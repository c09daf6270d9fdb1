#include "game/foundation/ItemLocks.h"

namespace game {

void GameSceneItemStateModel::TempUnlockItem(const std::string& id) {
  if (scene_ == studio::PavoSceneID::None) return;
  auto& open = unlocked_[scene_];
  if (open.insert(id).second && open.size() == enough) refresh_->Dispatch();
}

bool GameSceneItemStateModel::IsTempUnlocked(const std::string& id) const {
  const auto open = unlocked_.find(scene_);
  return open != unlocked_.end() && (open->second.size() >= enough || open->second.contains(id));
}

void GameSceneItemStateModel::ClearRVUnlockFlags() {
  std::erase_if(unlocked_[scene_], [&](const std::string& id) {
    const GLD_ListOfItemData* item = items_->GetGLD_ListOfItemData(id);
    return !item || item->m_isRVLocked;
  });
}

std::vector<std::string> GameSceneItemStateModel::GetPurchesList() const {
  const auto open = unlocked_.find(scene_);
  return open == unlocked_.end() ? std::vector<std::string>() : std::vector(open->second.begin(), open->second.end());
}

void GameSceneItemStateModel::RemovePurchesList(const std::vector<std::string>& ids) {
  for (const std::string& id : ids) unlocked_[scene_].erase(id);
}

}  // namespace game
