// Buttons that ask the publisher for something. Each sounds, tells the player when it needs the internet and there is
// none, and then acts; the button's own component calls OnClick.
#pragma once

#include "engine/ui/Button.h"
#include "framework/data/ConfigModels.h"
#include "framework/online/Ads.h"
#include "framework/sync/NetworkCheck.h"

namespace framework {

class ServiceButtonView : public MainView {
 public:
  OPERATIONS(ServiceButtonView, OnClick)
  void OnClick();

 protected:
  virtual bool NeedsConnection() const { return false; }
  virtual void Act() = 0;

  Inject<NetworkCheck> networkCheck;

 private:
  Inject<SoundManager> soundManager;
};

// Offers something for watching a video. Whether there is one is looked at once.
class RewardedAdsButtonView : public ServiceButtonView {
 public:
  GameElementType rewardType = GameElementType::Currency;
  std::string key;
  int amount = 0;
  bool hideIfNoVideosAvalable = false;  // else it is greyed out
  FIELDS(RewardedAdsButtonView, rewardType, key, amount, hideIfNoVideosAvalable)

 protected:
  void OnRegister() override;
  void Act() override { requestRewardedAdsSignal->Dispatch({.type = rewardType, .key = key, .value = amount}); }

 private:
  Inject<IRewardedAds> rewardedAds;
  Inject<RequestRewardedAdsSignal> requestRewardedAdsSignal;
};

// There only while the publisher has other games to show.
class MoreAppsButtonView : public ServiceButtonView {
 public:
  bool hideIfNotReady = true;                 // else it is greyed out
  float checkShowAvailabilityLoopLength = 2;  // seconds between two looks; 0: one is enough
  int _maxRefreshAttempts = 3;
  FIELDS(MoreAppsButtonView, hideIfNotReady, checkShowAvailabilityLoopLength, _maxRefreshAttempts)

 protected:
  void OnRegister() override;
  void AddListeners() override;
  void OnFocus(bool focused) override { Return(focused); }
  void OnPause(bool paused) override { Return(!paused); }
  void Act() override { requestAppShelfSignal->Dispatch(); }

 private:
  void Refresh();
  void Return(bool isBack);
  Routine KeepRefreshing();

  Inject<ILocationManager> locationManager;
  Inject<RequestAppShelfSignal> requestAppShelfSignal;
  Inject<LocationClosedSignal> locationClosedSignal;
  Connection closed_;
};

class ShareButtonView : public ServiceButtonView {
 protected:
  bool NeedsConnection() const override { return true; }
  void Act() override;

 private:
  Inject<IShareService> shareService;
  Inject<GeneralParameterConfigModel> generalParameterConfigModel;
  Inject<engine::Device> device_;
};

}  // namespace framework
