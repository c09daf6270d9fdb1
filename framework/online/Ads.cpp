#include "framework/online/Ads.h"

#include "engine/frame/World.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/ServiceBindings.h"
#include "framework/online/economy/Goods.h"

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

std::shared_ptr<IPopupHandle> WexoLocationManagerProvider::Get(const std::string& location) {
  const auto handle = kernel_->GetWorld().contexts.Find("main")->Make<PopupHandle>();
  handle->Location = location;
  return handle;
}

void PopupHandle::Open(const LocationHandler& onResult, float timeout) {
  if (IsReady() || timeout <= 0) return Show(onResult);
  kernel_->StartRoutine(ShowWhenReady(Ref<PopupHandle>(this), onResult, timeout));
}

// In real time: the game may stand still meanwhile.
Routine PopupHandle::ShowWhenReady(Ref<PopupHandle> self, LocationHandler onResult, float timeout) {
  const engine::Clock& clock = self->kernel_->GetWorld().clock;
  const double latest = clock.UnscaledTime() + timeout;
  while (self && !self->IsReady() && clock.UnscaledTime() < latest) co_await engine::NextFrame{};
  if (self) self->Show(onResult);
}

void PopupHandle::Show(const LocationHandler& onResult) {
  closed_ = locationClosedSignal_->Connect(this, [this](const LocationResult& result) {
    if (result.location == Location) Close(result);
  });
  auto shown = engine::Task<LocationResult>::Rejected("not ready");
  engine::World::Guard([&] {
    if (IsReady()) shown = locationManager_->Show(Location);
  });
  shown.Then(this, [this, onResult](const LocationResult& result) { OnShown(onResult, result); })
      .Catch(this, [this, onResult](const std::string&) { OnShown(onResult, {.location = Location}); });
}

void PopupHandle::OnShown(const LocationHandler& onResult, const LocationResult& result) {
  if (onResult) engine::World::Guard([&] { onResult(result); });
  if (!result.success && closed_.IsConnected()) Close(result);
}

void PopupHandle::Close(const LocationResult& result) {
  closed_.Disconnect();
  Closed.Dispatch(result);
}

void ShowInterstitialCommand::Execute(const std::string& location) {
  Retain();
  popupHandle_ = locationManager_->Get(location.empty() ? ApplicationLocation::SceneTransitions : location);
  popupHandle_->Closed.Once(this, [this](const LocationResult& result) {
    engine::World::Guard([&] { interstitialDoneSignal_->Dispatch(result); });
    Release();
  });
  popupHandle_->Open([this](const LocationResult& result) { interstitialShownSignal_->Dispatch(result); }, -1);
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

namespace {

// Coins and things are given at once. What else a watched video unlocks is the business of whoever offered it.
class RewardedAdResultHandlerCommand : public GameCommand<bool, const GameElementData&> {
 public:
  void Execute(bool watched, const GameElementData& reward) override {
    if (watched && reward.type != GameElementType::State) collectGameElementsSignal_->Dispatch({reward});
  }

 private:
  Inject<CollectGameElementsSignal> collectGameElementsSignal_;
};

}  // namespace

void BindAds(Context& main) {
  main.BindShared<InterstitialShownSignal, InterstitialDoneSignal, LocationClosedSignal, RequestInterstitialSignal,
                  RewardedAdResultSignal, RewardedAdReadySignal, RequestRewardedAdsSignal, RequestAppShelfSignal>();
  engine::BindCommands<RequestInterstitialSignal, ShowInterstitialCommand>(main);
  engine::BindCommands<RequestRewardedAdsSignal, ShowRewardedAdsCommand>(main);
  engine::BindCommands<RewardedAdResultSignal, RewardedAdResultHandlerCommand>(main);
  auto& providers = *main.Get<ServiceProviders>();
  providers.Add<ILocationManager, WexoLocationManagerProvider>();
  providers.Add<IRewardedAds, WexoRewardedAdsProvider>();
}

}  // namespace framework
