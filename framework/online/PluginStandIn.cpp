#include "framework/online/PluginStandIn.h"

#include "engine/device/Device.h"
#include "engine/frame/World.h"
#include "framework/kernel/Contexts.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/Settings.h"
#include "framework/online/PublisherPlugin.h"

namespace framework {
namespace {

// Asks one ad at a time and tells the game to be silent meanwhile.
class Ads {
 public:
  bool IsReady() const { return ready_; }
  void SetReady() { ready_ = true; }
  bool Show(const std::string& location, AdPanels::Reply onEnd);

 private:
  Inject<QVPCore> core_;
  Inject<AdPanels> panels_;
  bool ready_ = false;
};

bool Ads::Show(const std::string& location, AdPanels::Reply onEnd) {
  if (!ready_) return onEnd(false), false;
  core_->PauseGameMusicEvent(true);
  const auto end = [core = core_.Share(), onEnd = std::move(onEnd)](bool watched) {
    core->PauseGameMusicEvent(false);
    onEnd(watched);
  };
  if (panels_->Asked.HasListeners()) {
    panels_->Asked(location, end);
  } else {
    end(true);
  }
  return true;
}

template <class Facade>
class StandInView : public Facade {
 public:
  bool IsReady() const override { return ads_->IsReady(); }
  bool Show(const std::string& location, std::function<void()> onContinue) override {
    return ads_->Show(location, [onContinue = std::move(onContinue)](bool) { onContinue(); });
  }

 private:
  Inject<Ads> ads_;
};

// Leaves the player in peace for a while after each.
class StandInInterstitials : public StandInView<QVPInterstitials> {
 public:
  bool IsReady() const override { return StandInView::IsReady() && Now() >= next_; }
  bool Show(const std::string& location, std::function<void()> onContinue) override {
    constexpr double rest = 180;
    next_ = Now() + rest;
    return StandInView::Show(location, std::move(onContinue));
  }

 private:
  double Now() const { return kernel_->GetWorld().clock.UnscaledTime(); }
  Inject<GameApplication> kernel_;
  double next_ = 0;
};

class StandInRewardedAds : public QVPRewardedAds {
 public:
  bool IsReady() const override { return ads_->IsReady(); }
  bool Show(const std::string& location, Result onResult) override { return ads_->Show(location, std::move(onResult)); }

 private:
  Inject<Ads> ads_;
};

class StandInCore : public QVPCore {
 public:
  bool IsPresent() const override { return true; }
  void Setup() override { routines_->StartRoutine(Begin()); }

 private:
  // In the order in which the plugin tells it.
  Routine Begin() {
    co_await engine::NextFrame{};
    OnNewQVPSessionEvent();
    ads_->SetReady();
    interstitials_->ReadyEvent(true);
    crossPromotion_->ReadyEvent(true);
    promotion_->ReadyEvent(true);
    rewardedAds_->ReadyEvent(true);
  }
  Inject<RoutineRunner> routines_;
  Inject<Ads> ads_;
  Inject<QVPInterstitials> interstitials_;
  Inject<QVPCrossPromotion> crossPromotion_;
  Inject<QVPPromotion> promotion_;
  Inject<QVPRewardedAds> rewardedAds_;
};

class StandInPrivacy : public QVPPrivacySettings {
 public:
  void SetAge(int age) override { preferences_->SetValue(ageKey, age); }
  void ForgetUser() override { preferences_->DeleteKey(ageKey); }
  bool ShouldShowAgeGate() const override { return !preferences_->HasKey(ageKey); }

 private:
  static constexpr const char* ageKey = "QVPPrivacySettings_age";
  Inject<QVPreferences> preferences_;
};

// What would open a page of the store or of the platform is only named.
class StandInRateUs : public QVPRateUs {
 public:
  void Button() override { device_->ShowToast("The store's page for rating would open now."); }

 private:
  Inject<engine::Device> device_;
};

class StandInSocial : public QVPSocial {
 public:
  void SignIn(bool, std::function<void(bool)> onDone) override {
    signedIn_ = true;
    onDone(true);
  }
  void SignOut(std::function<void()> onDone) override {
    signedIn_ = false;
    onDone();
  }
  bool IsSignedIn() const override { return signedIn_; }
  void ShowLeaderboard(const std::string&) override { device_->ShowToast("The leaderboards would open now."); }
  void ShowAchievements() override { device_->ShowToast("The achievements would open now."); }

 private:
  Inject<engine::Device> device_;
  bool signedIn_ = false;
};

}  // namespace

void BindPluginStandIn(Context& main) {
  constexpr auto shared = engine::Reach::Shared;
  main.BindShared<AdPanels, Ads>();
  main.Bind<QVPCore, StandInCore>(shared);
  main.Bind<QVPInterstitials, StandInInterstitials>(shared);
  main.Bind<QVPCrossPromotion, StandInView<QVPCrossPromotion>>(shared);
  main.Bind<QVPPromotion, StandInView<QVPPromotion>>(shared);
  main.Bind<QVPRewardedAds, StandInRewardedAds>(shared);
  main.Bind<QVPPrivacySettings, StandInPrivacy>(shared);
  main.Bind<QVPRateUs, StandInRateUs>(shared);
  main.Bind<QVPSocial, StandInSocial>(shared);
}

}  // namespace framework
