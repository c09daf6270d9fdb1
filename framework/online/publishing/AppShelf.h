// The publisher's other games, shown over the screen. Banners make room for them and come back.
#pragma once

#include "framework/online/Ads.h"
#include "framework/online/publishing/Banners.h"

namespace framework {

class ShowAppShelfCommand : public GameCommand<> {
 public:
  void Execute() override;

 private:
  Inject<ILocationManager> locationManager_;
  Inject<IBannerAds> bannerAds_;
  Inject<RequestBannersSignal> requestBannersSignal_;
  std::shared_ptr<IPopupHandle> popupHandle_;
  bool bannersWereShown_ = false;
};

}  // namespace framework
