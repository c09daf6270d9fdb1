// Which garment it shall be. Only a letter leaves that to the player; the makers' houses and shows know what they want.
#pragma once

#include "game/diy/Step.h"
#include "game/diy/requests/Requests.h"

namespace game {

class DIYStepStyle : public DIYStepBase {
 public:
  FIELDS_AFTER(DIYStepBase, DIYStepStyle)

  DIYStepStyle() : DIYStepBase(DIYStepType::Style) {}

  bool TakesPart() const override { return requests_->CurrContentData() != nullptr; }
  bool IsDone() const override;  // what is cut stays
  void InitStep() override;
  void OnStepEntered() override;
  void CleanStep() override;

 private:
  studio::PavoLockableItemData LockOf(const GameMakerData& house, const std::string& dressID) const;
  void SwitchItem(const std::string& dressID);

  Inject<DIYRequestData> requests_;
  Inject<studio::DIYConfigData> config_;
  Inject<GameMakerDataMgr> makers_;
  Inject<GLD_LevelsConfig> levels_;
  bool hasBegun_ = false;
  Connection taps_;
};

}  // namespace game
