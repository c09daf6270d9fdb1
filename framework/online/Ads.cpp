#include "framework/online/Ads.h"

#include "engine/frame/World.h"
#include "framework/kernel/ServiceBindings.h"

namespace framework {

// ---------------------------------------------------------------- full-screen ads

void WexoLocationManagerProvider::PostConstruct() {
  pauses_ = core_->PauseGameMusicEvent.Connect(
      [signal = pauseGameMusicSignal_.Share()](bool paused) { signal->Dispatch(paused); });
}

QVPFullScreen& WexoLocationManagerProvider::ViewAt(const std::string& location) const {
  if (location == ApplicationLocation::MoreApps) return *promotion_;
  if (location == ApplicationLocation::AppLoaded) return *crossPromotion_;
  return *interstitials_;
}

engine::Task<LocationResult> WexoLocationManagerProvider::Show(const std::string& location) {
  if (!IsReady(location) || isLocationActive_)
    return engine::Task<LocationResult>::Rejected(fmt::format("location [{}] not ready", location));
  isLocationActive_ = true;
  const bool accepted = ViewAt(location).Show(location, [this, location] { OnEnded(location); });
  isLocationActive_ = isLocationActive_ && accepted;
  return engine::Task<LocationResult>::Resolved(
      LocationResult{.location = location, .sourceAssigned = accepted, .success = accepted});
}

void WexoLocationManagerProvider::OnEnded(const std::string& location) {
  isLocationActive_ = false;
  locationClosedSignal_->Dispatch({.location = location, .success = true, .playsMusic = true});
}

void OpenLocation(ILocationManager& locations, const std::string& location, const engine::Alive* owner,
                  LocationHandler onResult) {
  auto shown = engine::Task<LocationResult>::Rejected("not ready");
  engine::World::Guard([&] {
    if (locations.IsReady(location)) shown = locations.Show(location);
  });
  shown.Then(owner, onResult).Catch(owner, [onResult, location](const std::string&) {
    onResult({.location = location});
  });
}

void ShowInterstitialCommand::Execute(const std::string& location) {
  Retain();
  closed_ = locationClosedSignal_->Connect(this, [this, location](const LocationResult& result) {
    if (result.location == location) OnDone(result);
  });
  OpenLocation(*locationManager_, location, this, [this](const LocationResult& result) { OnShown(result); });
}

void ShowInterstitialCommand::OnShown(const LocationResult& result) {
  engine::World::Guard([&] { interstitialShownSignal_->Dispatch(result); });
  if (!result.success && closed_.IsConnected()) OnDone(result);
}

void ShowInterstitialCommand::OnDone(const LocationResult& result) {
  closed_.Disconnect();
  engine::World::Guard([&] { interstitialDoneSignal_->Dispatch(result); });
  Release();
}

// ---------------------------------------------------------------- videos for a reward

void WexoRewardedAdsProvider::PostConstruct() {
  readiness_ =
      ads_->ReadyEvent.Connect([signal = rewardedAdReadySignal_.Share()](bool ready) { signal->Dispatch(ready); });
}

engine::Task<bool> WexoRewardedAdsProvider::ShowAd() {
  if (isAdPlaying_) return engine::Task<bool>::Rejected("a rewarded video is playing already");
  const engine::Task<bool> result;
  isAdPlaying_ = true;
  ads_->Show("rv", [this, result](bool watched) {
    isAdPlaying_ = false;
    result.Resolve(watched);
  });
  return result;
}

void ShowRewardedAdsCommand::Execute(const GameElementData& reward) {
  if (!rewardedAds_->IsAdReady()) return rewardedAdResultSignal_->Dispatch(false, reward);
  Retain();
  const auto tell = [this, reward](bool watched) {
    engine::World::Guard([&] { rewardedAdResultSignal_->Dispatch(watched, reward); });
    Release();
  };
  auto answer = engine::Task<bool>::Rejected("the service has failed");
  engine::World::Guard([&] { answer = rewardedAds_->ShowAd(); });
  answer.Then(this, tell).Catch(this, [this, tell](const std::string& why) {
    LogError("failed to show ad: {}", why);
    tell(false);
  });
}

void BindAds(Context& main) {
  main.BindShared<InterstitialShownSignal, InterstitialDoneSignal, LocationClosedSignal, RequestInterstitialSignal,
                  RewardedAdResultSignal, RewardedAdReadySignal, RequestRewardedAdsSignal, RequestAppShelfSignal>();
  engine::BindCommands<RequestInterstitialSignal, ShowInterstitialCommand>(main);
  engine::BindCommands<RequestRewardedAdsSignal, ShowRewardedAdsCommand>(main);
  auto& providers = *main.Get<ServiceProviders>();
  providers.Add<ILocationManager, WexoLocationManagerProvider>();
  providers.Add<IRewardedAds, WexoRewardedAdsProvider>();
}

}  // namespace framework
