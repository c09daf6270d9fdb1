#include "game/diy/StyleStep.h"

#include "engine/frame/World.h"
#include "game/diy/SceneManager.h"

namespace game {

bool DIYStepStyle::IsDone() const {
  return Owner->Stand().GetTargetItem(DIYTargetItemType::Final) != nullptr;
}

// All of this kind that the street's houses make. Those of closed houses come last.
void DIYStepStyle::InitStep() {
  DIYStepBase::InitStep();
  struct Style {
    const GameMakerData& house;
    const GameMakerDiyDressData& design;
  };
  std::vector<Style> styles;
  for (const bool isOpen : {true, false})
    for (const GameMakerData& house : makers_->Houses())
      for (const GameMakerDiyDressData& design : house.m_diyDressData)
        if (house.m_unlock == isOpen && config_->CurrSceneConfigData().GetItemData(design.m_dressID))
          styles.push_back({house, design});
  if (!styles.empty() && !std::exchange(hasBegun_, true)) SwitchItem(styles.front().design.m_dressID);
  List().Fill(styles, [this](ItemCell& cell, const Style& style) {
    cell.Object().SetName(style.design.m_dressID);
    cell.ShowIcon(style.design.GetDressIcon());
    cell.SetChosen(style.design.m_dressID == Owner->DressItemData().Id);
    cell.lock->InitState(LockOf(style.house, style.design.m_dressID), nullptr);
  });
  taps_ = List().Tapped.Connect(this, [this](ItemCell& cell) { SwitchItem(cell.Object().Name()); });
}

studio::PavoLockableItemData DIYStepStyle::LockOf(const GameMakerData& house, const std::string& dressID) const {
  using enum studio::PavoLockType;
  return {.itemId = dressID,
          .level = levels_->GetUnlockLevelByBuildID(house.m_buildID).m_level,
          .lockType = house.m_unlock                            ? Non
                      : makers_->isLevelEnough(house.m_buildID) ? Gold
                                                                : Level};
}

void DIYStepStyle::SwitchItem(const std::string& dressID) {
  Owner->TakeGarment(*config_->CurrSceneConfigData().GetItemData(dressID));
}

void DIYStepStyle::OnStepEntered() {
  Owner->ShowNextButton(true);
}

void DIYStepStyle::CleanStep() {
  taps_ = {};
  DIYStepBase::CleanStep();
}

}  // namespace game
