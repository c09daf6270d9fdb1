// Ads at named places of the game. Who wants one asks a service whether it is ready and then sends a request; the
// answer comes as a signal, whatever became of it.
#pragma once

#include "framework/data/Elements.h"
#include "framework/kernel/Views.h"
#include "framework/online/PublisherPlugin.h"
#include "framework/online/Publishing.h"
#include "framework/scene/Sounds.h"

namespace framework {

namespace ApplicationLocation {

inline constexpr const char *AppLoaded = "sessionStart", *MoreApps = "moreApps", *Interstitial = "interstitial",
                            *SceneTransitions = "sceneTransitions";

}  // namespace ApplicationLocation

struct RequestInterstitialSignal : engine::Signal<const std::string& /*location*/> {};
struct InterstitialShownSignal : engine::Signal<const LocationResult&> {};
struct InterstitialDoneSignal : engine::Signal<const LocationResult&> {};  // follows every request
struct LocationClosedSignal : engine::Signal<const LocationResult&> {};    // what was shown there has ended

struct RequestRewardedAdsSignal : engine::Signal<const GameElementData&> {};
struct RewardedAdResultSignal : engine::Signal<bool /*watched*/, const GameElementData&> {};
struct RewardedAdReadySignal : engine::Signal<bool> {};
struct RequestAppShelfSignal : engine::Signal<> {};

class WexoLocationManagerProvider : public ILocationManager {
 public:
  void PostConstruct();
  bool IsReady(const std::string& location) const override { return ViewAt(location).IsReady(); }
  bool IsViewVisible() const override { return isLocationActive_; }
  engine::Task<LocationResult> Show(const std::string& location) override;

 private:
  QVPFullScreen& ViewAt(const std::string& location) const;
  void OnEnded(const std::string& location);

  Inject<QVPCore> core_;
  Inject<QVPInterstitials> interstitials_;
  Inject<QVPCrossPromotion> crossPromotion_;
  Inject<QVPPromotion> promotion_;
  Inject<PauseGameMusicSignal> pauseGameMusicSignal_;
  Inject<LocationClosedSignal> locationClosedSignal_;
  bool isLocationActive_ = false;
  Connection pauses_;
};

// Opens what is ready there and tells what came of it, unless the owner has gone meanwhile.
using LocationHandler = std::function<void(const LocationResult&)>;
void OpenLocation(ILocationManager& locations, const std::string& location, const engine::Alive* owner,
                  LocationHandler onResult);

class ShowInterstitialCommand : public GameCommand<const std::string&> {
 public:
  void Execute(const std::string& location) override;

 private:
  void OnShown(const LocationResult& result);
  void OnDone(const LocationResult& result);

  Inject<ILocationManager> locationManager_;
  Inject<InterstitialShownSignal> interstitialShownSignal_;
  Inject<InterstitialDoneSignal> interstitialDoneSignal_;
  Inject<LocationClosedSignal> locationClosedSignal_;
  Connection closed_;
};

class WexoRewardedAdsProvider : public IRewardedAds {
 public:
  void PostConstruct();
  engine::Task<bool> ShowAd() override;
  bool IsAdReady() const override { return ads_->IsReady(); }
  bool IsAdPlaying() const override { return isAdPlaying_; }

 private:
  Inject<QVPRewardedAds> ads_;
  Inject<RewardedAdReadySignal> rewardedAdReadySignal_;
  bool isAdPlaying_ = false;
  Connection readiness_;
};

class ShowRewardedAdsCommand : public GameCommand<const GameElementData&> {
 public:
  void Execute(const GameElementData& reward) override;

 private:
  Inject<IRewardedAds> rewardedAds_;
  Inject<RewardedAdResultSignal> rewardedAdResultSignal_;
};

void BindAds(Context& main);

}  // namespace framework
