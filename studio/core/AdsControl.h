// The game's side of ads: whether one may come now, one between two scenes, and videos that unlock something. On the
// main controller's object.
#pragma once

#include "engine/device/Clock.h"
#include "framework/online/SessionStart.h"
#include "studio/core/GlobalData.h"

namespace studio {

struct UpdateRvStatusSignal : engine::Signal<> {};  // offers that need a video may look different now

// Something that a watched video unlocks.
class IPavoLockableStateControl {
 public:
  virtual ~IPavoLockableStateControl() = default;
  virtual std::string GetRVKey() const = 0;
  virtual void OnRvReleased() = 0;
};

class PavoAdsControl : public framework::GameView {
 public:
  // New players are left in peace for their first three minutes.
  bool CanShowInterstitial(const std::string& location) const;
  // onShown when it covers the screen, onDone when it is over or there is none. Ends with onDone.
  Routine ShowInterstitial(std::function<void()> onShown, std::function<void()> onDone,
                           std::string location = framework::ApplicationLocation::SceneTransitions);

  bool RVReady();
  bool IsRVRequesting() const;                               // also in the frame of the answer
  bool RequesetRV(IPavoLockableStateControl& stateControl);  // one at a time; false when none is sent

  bool IsMoreAppsReady() const { return m_locationManager->IsReady(framework::ApplicationLocation::MoreApps); }
  void showMoreApps() { requestAppShelfSignal->Dispatch(); }

 protected:
  void AddListeners() override;
  void OnFocus(bool focused) override;

 private:
  bool IsWaiting() const;
  Routine GiveUpLostVideo();
  void RewardAdReady(bool isReady);
  void RewardResultEvent(bool watched, const framework::GameElementData& element);

  Inject<framework::ILocationManager> m_locationManager;
  Inject<framework::IRewardedAds> rewardedAds;
  Inject<framework::RequestInterstitialSignal> RequestInterstitialSignal;
  Inject<framework::InterstitialShownSignal> InterstitialShownSignal;
  Inject<framework::InterstitialDoneSignal> InterstitialDoneSignal;
  Inject<framework::RewardedAdReadySignal> rewardAdReadySignal;
  Inject<framework::RequestRewardedAdsSignal> requestRewardAdsSignal;
  Inject<framework::RewardedAdResultSignal> rewardAdResultSignal;
  Inject<framework::RequestAppShelfSignal> requestAppShelfSignal;
  Inject<framework::PauseGameMusicSignal> pauseGameMusicSignal;
  Inject<UpdateRvStatusSignal> updateRvStatusSignal;
  Inject<PavoGlobalRecordModel> record_;
  Inject<engine::WallClock> clock_;

  engine::DateTime m_LoseFocusTime;
  bool isRequesting_ = false;
  Ref<IPavoLockableStateControl> m_RequestingStateControl;
  std::optional<bool> m_IsRVReady;  // asked when somebody first wants to know
  std::int64_t m_RVResultFrameCount = -1;
  Connection readiness_, results_;
};

// Before the player has begun to play for real, the publisher shows nothing.
class PavoSessionStartCommand : public framework::ShowSessionStartCommand {
 public:
  void Execute() override {
    if (globalData->m_GamePlayIsStarted) ShowSessionStartCommand::Execute();
  }

 private:
  Inject<PavoGlobalData> globalData;
};

}  // namespace studio
