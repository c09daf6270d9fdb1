// Services of the game over the publisher's plugin: the platform's players, what is reported about the play, and the
// question for a rating. They serve whatever the data says, since without a plugin its facades are neutral already.
#pragma once

#include "engine/device/Clock.h"
#include "framework/kernel/AppInfo.h"
#include "framework/kernel/Settings.h"
#include "framework/online/PublisherPlugin.h"
#include "framework/online/Publishing.h"

namespace engine {
class Device;
}

namespace framework {

class SocialService : public ISocialService {
 public:
  void Init() override { SignIn("Init", false); }
  void Authenticate() override { SignIn("Authenticate", true); }
  void SignOut() override;
  void ReportProgress(const std::string& achievementId, double progress) override;
  void ResetAllAchievements() override { social_->ResetAllAchievements(); }
  void SetPlayerScore(const std::string& leaderboardId, std::int64_t score) override;
  void ShowLeaderboard() override { ShowLeaderboard({}); }
  void ShowLeaderboard(const std::string& gameId) { social_->ShowLeaderboard(gameId); }  // empty: all of them
  void ShowAchievements() override { social_->ShowAchievements(); }
  bool IsAuthenticated() const override { return social_->IsSignedIn(); }
  std::string SocialId() const override;  // empty where the platform does not tell it

 private:
  void SignIn(const char* who, bool force);
  Inject<QVPSocial> social_;
};

class AnalyticsService : public IAnalyticsService {
 public:
  void LogEvent(std::int64_t targets, const std::string& name, const Json& parameters, bool timed) override {
    analytics_->LogEvent(targets, name, parameters, timed);
  }
  void EndLogEvent(const std::string& name, const Json& parameters) override {
    analytics_->EndLogEvent(name, parameters);
  }

 private:
  Inject<QVPAnalytics> analytics_;
};

// Writes a message in the player's own mail program, who reads it and chooses whom it goes to.
class ShareService : public IShareService {
 public:
  void Init() override { engine::Log("ShareService : Init"); }
  void ShareWithImage(const std::string& shareSubject, const std::string& shareBodyText, const std::string& appStoreUrl,
                      const std::string& shareHeadLine) override;

 private:
  Inject<engine::Device> device_;
};

// Decides when the player may be asked to rate the game: not for a while after he was, nor once he said never.
class RateUsService : public IRateUsService {
 public:
  void PostConstruct() { neverShow_ = preferences_->GetValue(neverKey, 0) == 1; }
  bool SmallSatisfactionPointReached() override;
  bool LargeSatisfactionPointReached() override;
  bool ShouldShowRateUs() override { return serviceActive_ && HasStore() && ShouldShow(true); }
  void Show(bool userAction) override;
  void DialogResultEvent(RateUsDialogResult result, bool neverShow, bool userAction) override;
  void SetActive(bool active) override { serviceActive_ = active; }

 private:
  static constexpr const char* neverKey = "QVPRateUsNeverShow";
  static constexpr int satisfactionPointsThreshold = 0, coolDown = 3;  // minutes
  bool HasStore() const;
  void StartAnewWithNewVersion();
  bool ShouldShow(bool resetPoints);

  Inject<QVPRateUs> rateUs_;
  Inject<QVPreferences> preferences_;
  Inject<IAppInfo> appInfo_;
  Inject<engine::WallClock> clock_;
  engine::DateTime lastDisplayed_;
  int satisfactionPoints_ = 0;
  bool neverShow_ = false, serviceActive_ = true;
};

void BindPluginServices(Context& game);

}  // namespace framework
