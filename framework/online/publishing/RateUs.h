// The framework's own question for a rating, the popup "GamePopups/RateUsModal".
#pragma once

#include "engine/device/Clock.h"
#include "engine/ui/Button.h"
#include "framework/data/Models.h"
#include "framework/kernel/Views.h"
#include "framework/online/Publishing.h"
#include "framework/scene/ModalHandles.h"

namespace framework {

struct RateUsStateData {
  static constexpr std::string_view GetStateName() { return "rateUsState"; }
  int satisfactionPoints = 0;
  bool neverShow = false;
  engine::DateTime lastDisplayed;
  std::string lastUpdateVersion;
  FIELDS(RateUsStateData, satisfactionPoints, neverShow, lastDisplayed, lastUpdateVersion)
};

class RateUsStateModel : public StateModel<RateUsStateData> {
 public:
  int SatisfactionPoints() const { return _data.satisfactionPoints; }
  bool SetSatisfactionPoints(int points) { return Store(_data.satisfactionPoints, points); }
  void ResetSatisfactionPoints() { SetSatisfactionPoints(0); }
  bool NeverShow() const { return _data.neverShow; }
  bool SetNeverShow(bool never) { return Store(_data.neverShow, never); }
  engine::DateTime LastDisplayed() const { return _data.lastDisplayed; }
  bool SetLastDisplayed(engine::DateTime time) { return Store(_data.lastDisplayed, time); }
  const std::string& LastUpdateVersion() const { return _data.lastUpdateVersion; }
  bool SetLastUpdateVersion(const std::string& version) { return Store(_data.lastUpdateVersion, version); }
};

// Opens the question if the player may be asked now.
class ShowRateUsCommand : public GameCommand<> {
 public:
  void Execute() override;

 private:
  Inject<IRateUsService> rateUsService_;
  Inject<IModalityManager> modalityManager_;
};

class RateUsView : public BaseModalView {
 public:
  Ref<engine::Toggle> NeverShowToggle;
  FIELDS(RateUsView, NeverShowToggle)
  OPERATIONS(RateUsView, OnClose, OnLater, OnRate)
  void OnClose() { Answer(RateUsDialogResult::Close, NeverShowToggle->IsOn()); }
  void OnLater() { Answer(RateUsDialogResult::Later, NeverShowToggle->IsOn()); }
  void OnRate() { Answer(RateUsDialogResult::Rate, true); }  // nobody is asked twice for what he has done
  bool HandleBackButtonPress() override {                    // counts like the close button, with what was ticked
    OnClose();
    return BaseModalView::HandleBackButtonPress();
  }

 protected:
  void OnStart() override;

 private:
  void Answer(RateUsDialogResult result, bool neverShow) {
    rateUsService_->DialogResultEvent(result, neverShow, false);
  }
  Inject<IRateUsService> rateUsService_;
  Inject<RateUsStateModel> rateUsModel_;
  Inject<engine::WallClock> clock_;
};

}  // namespace framework
