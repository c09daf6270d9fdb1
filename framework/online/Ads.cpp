#include "framework/online/Ads.h"

#include "engine/frame/World.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/ServiceBindings.h"
#include "framework/online/economy/Goods.h"

namespace framework {

int OpenView::Begin() {
  constexpr double longest = 90;
  latest_ = kernel_->GetWorld().clock.UnscaledTime() + longest;
  isOpen_ = true;
  return ++last_;
}

bool OpenView::End(int view) {
  return view == last_ && std::exchange(isOpen_, false);
}

bool OpenView::IsOpen() const {
  return isOpen_ && kernel_->GetWorld().clock.UnscaledTime() < latest_;
}

// ---------------------------------------------------------------- full-screen ads

void WexoLocationManagerProvider::PostConstruct() {
  listening_.push_back(core_->PauseGameMusicEvent.Connect(
      [signal = pauseGameMusicSignal_.Share()](bool paused) { signal->Dispatch(paused); }));
  TellReady(*interstitials_, "QVP Interstitial",
            {"preLevel", "sceneTransitions", "postLevel", "replayLevel", "interstitial", "retry", "fail",
             "achievementWon", "backToMainMenu", "genericLocation", "inScene"});
  TellReady(*crossPromotion_, "QVPCrossPromotion", {ApplicationLocation::AppLoaded});
  TellReady(*promotion_, "QVPPromotion", {ApplicationLocation::MoreApps});
}

void WexoLocationManagerProvider::TellReady(QVPFullScreen& view, const char* name, std::vector<const char*> locations) {
  listening_.push_back(view.ReadyEvent.Connect([signal = locationLoadedSignal_.Share(), name, locations](bool isReady) {
    if (!isReady) return engine::Log("WexoLocationManagerProvider:: {} failed to load.", name);
    for (const char* location : locations)
      signal->Dispatch({.location = location, .success = true, .playsMusic = true});
  }));
}

QVPFullScreen& WexoLocationManagerProvider::ViewAt(const std::string& location) const {
  if (location == ApplicationLocation::MoreApps) return *promotion_;
  if (location == ApplicationLocation::AppLoaded) return *crossPromotion_;
  return *interstitials_;
}

// Of two requests at once only the second one fails: what the player sees goes on.
engine::Task<LocationResult> WexoLocationManagerProvider::Show(const std::string& location) {
  using Shown = engine::Task<LocationResult>;
  if (view_.IsOpen())
    return Shown::Rejected(
        fmt::format("WexoLocationManagerProvider.Show : Terminate location [{}] because last one "
                    "was already requested without result",
                    location));
  if (!IsReady(location))
    return Shown::Rejected(fmt::format("WexoLocationManagerProvider.Show : location [{}] not ready", location));
  crashTools_->AddBreadCrumb("WEXO.LocationManager.ShowLocation: " + location);
  const int view = view_.Begin();
  bool accepted = false;
  engine::World::Guard([&] {
    accepted = ViewAt(location).Show(location, [this, location, view] {
      if (view_.End(view)) locationClosedSignal_->Dispatch({.location = location, .success = true, .playsMusic = true});
    });
  });
  if (!accepted) view_.End(view);
  const LocationResult result{.location = location, .sourceAssigned = accepted, .success = accepted};
  if (view_.IsOpen()) engine::World::Guard([&] { locationShownSignal_->Dispatch(result); });
  return Shown::Resolved(result);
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
  bool isLoaded = false;
  const Connection loading =
      self->locationLoadedSignal_->Connect([&isLoaded, location = self->Location](const LocationResult& result) {
        isLoaded |= result.location == location;
      });
  co_await self->kernel_->Wait([&] { return !self || isLoaded; }, timeout);
  if (self) self->Show(onResult);
}

void PopupHandle::Show(const LocationHandler& onResult) {
  closed_ = locationClosedSignal_->Connect(this, [this](const LocationResult& result) {
    if (result.location == Location) Close(result);
  });
  locationManager_->Show(Location)
      .Then(this, [this, onResult](const LocationResult& result) { OnShown(onResult, result); })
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
  if (IsAdPlaying()) return engine::Task<bool>::Rejected("Attempted to show a rewarded video while a video is playing");
  const engine::Task<bool> result;
  const auto end = [this, result, view = view_.Begin()](bool watched) {
    if (!view_.End(view)) return;
    (*rewardedAdClosedSignal_)(watched);
    result.Resolve(watched);
  };
  bool accepted = false;
  engine::World::Guard([&] { accepted = ads_->Show("rv", end); });
  accepted ? (*rewardedAdWillShowSignal_)() : end(false);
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
  main.BindShared<InterstitialShownSignal, InterstitialDoneSignal, LocationLoadedSignal, LocationShownSignal,
                  LocationClosedSignal, RequestInterstitialSignal, RewardedAdResultSignal, RewardedAdReadySignal,
                  RewardedAdWillShowSignal, RewardedAdClosedSignal, RequestRewardedAdsSignal, RequestAppShelfSignal>();
  engine::BindCommands<RequestInterstitialSignal, ShowInterstitialCommand>(main);
  engine::BindCommands<RequestRewardedAdsSignal, ShowRewardedAdsCommand>(main);
  engine::BindCommands<RewardedAdResultSignal, RewardedAdResultHandlerCommand>(main);
  auto& providers = *main.Get<ServiceProviders>();
  providers.Add<ILocationManager, WexoLocationManagerProvider>();
  providers.Add<IRewardedAds, WexoRewardedAdsProvider>();
}

}  // namespace framework
