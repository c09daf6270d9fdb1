#include "game/map/RateUs.h"

#include "engine/frame/World.h"
#include "framework/online/Publishing.h"
#include "studio/core/Popup.h"

namespace game {

class RateUsPopup : public studio::PavoGenericPopupBase {
 protected:
  void OnButtonClickWithButtonName(const std::string& buttonName) override {
    using enum framework::RateUsDialogResult;
    const bool rates = buttonName == "RateNow";
    if (!rates && buttonName != "Never") return;
    service_->DialogResultEvent(rates ? Rate : Close, !rates, false);
    CloseBtnClick();
  }

 private:
  Inject<framework::IRateUsService> service_;
};

void OpenRateUs(studio::PavoMainController& controller) {
  controller.ShowPopup("Panel_RateUSPop", framework::IModalMaskType::Masked, studio::PavoAudioID::Popup_Open);
}

void AddRateUs(World& world) {
  world.types.Add<RateUsPopup>();
}

}  // namespace game
