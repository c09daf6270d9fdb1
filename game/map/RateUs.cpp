#include "game/map/RateUs.h"

#include "engine/frame/World.h"
#include "framework/online/Publishing.h"
#include "game/foundation/GameRecord.h"
#include "studio/core/Popup.h"

namespace game {

class RateUsPopup : public studio::PavoGenericPopupBase {
 public:
  Ref<SceneObject> m_AskTrue;  // the tick beside "don't ask again"
  FIELDS_AFTER(PavoGenericPopupBase, RateUsPopup, m_AskTrue)

 protected:
  void OnButtonClickWithButtonName(const std::string& buttonName) override {
    using enum framework::RateUsDialogResult;
    if (buttonName == "RateNow") {
      service_->DialogResultEvent(Rate, true, false);
      record_->SetRateusEnabled(false);
    } else if (buttonName == "AskMe") {
      mAskStatus = !mAskStatus;
      m_AskTrue->SetActive(mAskStatus);
      service_->DialogResultEvent(Close, mAskStatus, false);
      service_->SetActive(!mAskStatus);
    } else if (buttonName == "Later") {
      CloseBtnClick();
    }
  }
  void CloseBtnClick() override {
    if (mAskStatus) record_->SetRateusEnabled(false);
    PavoGenericPopupBase::CloseBtnClick();
  }

 private:
  bool mAskStatus = false;
  Inject<framework::IRateUsService> service_;
  Inject<GameRecordStateModel> record_;
};

void OpenRateUs(studio::PavoMainController& controller) {
  controller.ShowPopup("Panel_RateUSPop", framework::IModalMaskType::Masked, studio::PavoAudioID::Popup_Open);
}

void AddRateUs(World& world) {
  world.types.Add<RateUsPopup>();
}

}  // namespace game
