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

inline constexpr const char *AppLoaded = "sessionStart", *MoreApps = "moreApps", *MoreAppsInSeries = "MoreAppsInSeries",
                            *Terminated = "SessionEnded", *SceneStart = "SceneStart", *SceneEnd = "SceneEnd",
                            *FocusGained = "FocusGained", *FocusLost = "FocusLost", *GameOver = "GameOver",
                            *LevelStart = "LevelStart", *LevelEnd = "LevelEnd", *GameStart = "GameStart",
                            *RewardedAds = "RewardedAds", *Interstitial = "interstitial", *BannerAds = "BannerAds",
                            *SceneTransitions = "sceneTransitions";

}  // namespace ApplicationLocation

struct RequestInterstitialSignal : engine::Signal<const std::string& /*location*/> {};  // empty: between scenes
struct InterstitialShownSignal : engine::Signal<const LocationResult&> {};
struct InterstitialDoneSignal : engine::Signal<const LocationResult&> {};  // follows every request
struct LocationLoadedSignal : engine::Signal<const LocationResult&> {};    // now it can be shown there
struct LocationShownSignal : engine::Signal<const LocationResult&> {};     // it covers the game from now on
struct LocationClosedSignal : engine::Signal<const LocationResult&> {};    // what was shown there has ended

struct RequestRewardedAdsSignal : engine::Signal<const GameElementData&> {};
struct RewardedAdResultSignal : engine::Signal<bool /*watched*/, const GameElementData&> {};
struct RewardedAdReadySignal : engine::Signal<bool> {};
struct RewardedAdWillShowSignal : engine::Signal<> {};
struct RewardedAdClosedSignal : engine::Signal<bool /*watched*/> {};
struct RequestAppShelfSignal : engine::Signal<> {};

// The view of the publisher that is open. Plugins tell its end twice, or never: only the first answer counts, and after
// a while the view counts as closed, for a player who can ask for another has none before her.
class OpenView {
 public:
  int Begin();
  bool End(int view);  // false when it has ended before, or another one is open by now
  bool IsOpen() const;

 private:
  Inject<GameApplication> kernel_;
  int last_ = 0;
  bool isOpen_ = false;
  double latest_ = 0;
};

// Waits until its location is ready, shows it once and tells what came of it.
class PopupHandle : public IPopupHandle {
 public:
  std::string Name() const override { return "WEXOPopup"; }
  bool IsReady() const override { return locationManager_->IsReady(Location); }
  void Open(const LocationHandler& onResult, float timeout) override;

 private:
  static Routine ShowWhenReady(Ref<PopupHandle> self, LocationHandler onResult, float timeout);
  void Show(const LocationHandler& onResult);
  void OnShown(const LocationHandler& onResult, const LocationResult& result);
  void Close(const LocationResult& result);

  Inject<GameApplication> kernel_;
  Inject<ILocationManager> locationManager_;
  Inject<LocationLoadedSignal> locationLoadedSignal_;
  Inject<LocationClosedSignal> locationClosedSignal_;
  Connection closed_;
};

class WexoLocationManagerProvider : public ILocationManager {
 public:
  void PostConstruct();
  bool IsReady(const std::string& location) const override { return ViewAt(location).IsReady(); }
  bool IsViewVisible() const override { return view_.IsOpen(); }
  std::shared_ptr<IPopupHandle> Get(const std::string& location) override;
  engine::Task<LocationResult> Show(const std::string& location) override;

 private:
  QVPFullScreen& ViewAt(const std::string& location) const;
  void TellReady(QVPFullScreen& view, const char* name, std::vector<const char*> locations);

  Inject<GameApplication> kernel_;
  Inject<ICrashTools> crashTools_;
  Inject<QVPCore> core_;
  Inject<QVPInterstitials> interstitials_;
  Inject<QVPCrossPromotion> crossPromotion_;
  Inject<QVPPromotion> promotion_;
  Inject<PauseGameMusicSignal> pauseGameMusicSignal_;
  Inject<LocationLoadedSignal> locationLoadedSignal_;
  Inject<LocationShownSignal> locationShownSignal_;
  Inject<LocationClosedSignal> locationClosedSignal_;
  OpenView view_;
  std::vector<Connection> listening_;
};

// Never waits for an ad: who asks has something else to do.
class ShowInterstitialCommand : public GameCommand<const std::string&> {
 public:
  void Execute(const std::string& location) override;

 private:
  Inject<ILocationManager> locationManager_;
  Inject<InterstitialShownSignal> interstitialShownSignal_;
  Inject<InterstitialDoneSignal> interstitialDoneSignal_;
  std::shared_ptr<IPopupHandle> popupHandle_;
};

class WexoRewardedAdsProvider : public IRewardedAds {
 public:
  void PostConstruct();
  engine::Task<bool> ShowAd() override;
  bool IsAdReady() const override { return ads_->IsReady(); }
  bool IsAdPlaying() const override { return view_.IsOpen(); }

 private:
  Inject<QVPRewardedAds> ads_;
  Inject<RewardedAdReadySignal> rewardedAdReadySignal_;
  Inject<RewardedAdWillShowSignal> rewardedAdWillShowSignal_;
  Inject<RewardedAdClosedSignal> rewardedAdClosedSignal_;
  OpenView view_;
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
