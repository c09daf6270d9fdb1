// Leads a newcomer through her first garment: a hand points at the cloth, then at the button that goes on, and shows in
// each later step what a finger does. Until she has finished it, there is no way back and none out.
#pragma once

#include "game/foundation/GameRecord.h"
#include "game/foundation/HandTips.h"
#include "studio/core/TweenWidgets.h"

namespace game {

class DIYStepBase;

class DIYGuide : public Component {
 public:
  Ref<SceneObject> m_HomeBtnObj;
  Ref<studio::PavoTweenShowOrHide> _nextButton;
  FIELDS(DIYGuide, m_HomeBtnObj, _nextButton)

  bool IsLeading() const { return record_->FTUEData().m_CurFTUEStep == FTUEStep::Preparation_001; }
  bool HoldsNextButton() const { return holdsNext_; }  // first she chooses some cloth
  void EnterStep(DIYStepBase& step);
  void Tried() { hasTried_ = true; }
  void LeaveStep();
  void Finish() {
    if (IsLeading()) record_->SetFTUEStep(FTUEStep::Map_Orders);
  }

 private:
  Routine PointAtCloth(Ref<DIYStepBase> step);
  Routine ShowHow(Ref<DIYStepBase> step);

  Inject<GameRecordStateModel> record_;
  bool holdsNext_ = false, hasTried_ = false;
  engine::Running showing_;
};

}  // namespace game
