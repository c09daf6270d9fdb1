// What the publisher may show as a session of play begins, and the banners that follow it.
#pragma once

#include "framework/data/ConfigModels.h"
#include "framework/kernel/Settings.h"
#include "framework/online/Ads.h"

namespace framework {

struct RequestBannersSignal : engine::Signal<> {};

class ShowBannersCommand : public engine::Command<> {
 public:
  void Execute() override;

 private:
  Inject<IBannerAds> bannerAds_;
};

// Waits a while for the view to get ready. Banners are asked for when it has ended or did not come.
class ShowSessionStartCommand : public GameCommand<> {
 public:
  void Execute() override;

 private:
  void Open();
  void OnClosed();

  Inject<GameApplication> kernel_;
  Inject<ILocationManager> locationManager_;
  Inject<GeneralParameterConfigModel> parameters_;
  Inject<QVPreferences> preferences_;
  Inject<RequestBannersSignal> requestBannersSignal_;
  Inject<LocationClosedSignal> locationClosedSignal_;
  Connection closed_;
};

}  // namespace framework
