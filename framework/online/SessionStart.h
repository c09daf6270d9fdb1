// What the publisher may show as a session of play begins, and the banners that follow it.
#pragma once

#include "framework/data/ConfigModels.h"
#include "framework/kernel/Settings.h"
#include "framework/online/Ads.h"
#include "framework/online/publishing/Banners.h"

namespace framework {

// Waits a while for the view to get ready. Banners are asked for when it has ended or did not come.
class ShowSessionStartCommand : public GameCommand<> {
 public:
  void Execute() override;

 private:
  Inject<ILocationManager> locationManager_;
  Inject<GeneralParameterConfigModel> parameters_;
  Inject<QVPreferences> preferences_;
  Inject<RequestBannersSignal> requestBannersSignal_;
  std::shared_ptr<IPopupHandle> popupHandle_;
};

}  // namespace framework
