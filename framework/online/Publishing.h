// The interfaces of the publisher's services. Each is its own stand-in: where the data names no provider the interface
// itself is bound, does nothing and says so in the log, so that injecting one never fails.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/frame/Task.h"
#include "engine/inject/Command.h"
#include "framework/kernel/Fwd.h"
#include "framework/kernel/Logger.h"

namespace framework {

// ---------------------------------------------------------------- the publisher's core

class IWexoCoreInitializer {
 public:
  virtual ~IWexoCoreInitializer() = default;
  // The task comes back already resolved, so code that waits on it, as SetupWexoCommand does by
  // polling IsSettled, can go on at its first check.
  virtual engine::Task<> Init() { return engine::Task<>::Resolved(); }
};

class IWexoCoreServices {
 public:
  virtual ~IWexoCoreServices() = default;
  virtual bool OnBackPressed() { return false; }  // true: the publisher has used the press
};

// Crumbs are written to the log and not stored, so clearing them here has nothing to remove and
// leaves just its own log line.
class ICrashTools {
 public:
  virtual ~ICrashTools() = default;
  virtual void AddBreadCrumb(const std::string& crumb) { engine::Log("NullWexoCrashTools.AddBreadCrumb: {}", crumb); }
  virtual void ClearAllBreadCrumbs() { engine::Log("NullWexoCrashTools.ClearAllBreadCrumbs"); }
};

// Has no operations of its own; it gives the provider a type under which it can be bound and
// injected.
class IAppsFlyer {
 public:
  virtual ~IAppsFlyer() = default;
};

// ---------------------------------------------------------------- advertising

// What came of showing something at a location, a named place in the game.
struct LocationResult {
  std::string location;
  // All three flags start false, so a result built from a location alone, as the null handle
  // builds it, reads as a show that failed and had no source.
  bool sourceAssigned = false, success = false, playsMusic = false;
  std::string message;
};

using LocationHandler = std::function<void(const LocationResult&)>;

// One opening of one location. Whoever opens it always hears two things, however it ends: what came of it and, once
// nothing is shown any more, that it has closed.
class IPopupHandle : public engine::Alive {
 public:
  virtual std::string Name() const { return "Null Popup"; }
  virtual bool IsReady() const { return false; }
  // Both answers are given before this returns: first the result, then the closing. Whoever wants
  // to hear Closed must therefore connect before calling Open, as ShowSessionStartCommand does.
  // The timeout plays no part here, since there is nothing to wait for.
  virtual void Open(const LocationHandler& onResult, float timeout) {  // seconds that it may take to get ready
    engine::Log("NullPopupHandle.Open");
    // The handler may be left empty; calling an empty std::function would throw, hence the check.
    // The result carries the location and default values, so success is false.
    if (onResult) onResult({.location = Location});
    // Follows the result even though nothing was shown. Callers that hold something until the
    // closing, such as a retained command, depend on it to let go.
    Closed.Dispatch({.location = Location});
  }

  // Belongs to this handle alone, so a listener hears the closing of the opening it asked for and
  // not that of another handle.
  engine::Signal<const LocationResult&> Closed;
  // Filled in by the location manager after construction and empty until then. Open copies it into
  // both results, so it has to be set before Open is called.
  std::string Location;
};

// Hands out popup handles by location name. The default reports no location as ready, yet still
// gives a working handle, so callers need not check for null here.
class ILocationManager {
 public:
  virtual ~ILocationManager() = default;
  virtual bool IsReady(const std::string& location) const { return false; }
  virtual bool IsViewVisible() const { return false; }
  virtual std::shared_ptr<IPopupHandle> Get(const std::string& location) {
    // A new handle for each call, even for the same location: listeners connected to an earlier
    // one are not carried over.
    const auto handle = std::make_shared<IPopupHandle>();
    handle->Location = location;
    return handle;
  }
  // No LocationResult is made here. Code that must go on after a failed show can use Get and Open
  // instead, whose null handle does call back.
  virtual engine::Task<LocationResult> Show(const std::string& location) { return {}; }  // nobody will answer
};

// The answer that counts is the value of ShowAd's task: true earns the reward, false does not.
class IRewardedAds {
 public:
  virtual ~IRewardedAds() = default;
  // Resolves to false at once, so a caller waiting for the ad continues without granting anything.
  virtual engine::Task<bool> ShowAd() { return engine::Task<bool>::Resolved(false); }  // true: watched to its reward
  // Being ready does not promise a reward. With this default a caller gets past the readiness
  // check and then receives false from ShowAd, so it must still handle that outcome.
  virtual bool IsAdReady() const { return true; }
  virtual bool IsAdPlaying() const { return false; }
};

// Show and Hide return tasks because an implementation may need time for the change;
// PublishingTestSuite reports on a banner test when such a task completes.
class IBannerAds {
 public:
  virtual ~IBannerAds() = default;
  virtual bool IsActive() const { return false; }
  virtual bool IsShowing() const { return true; }
  virtual engine::Task<> Show() { return {}; }
  virtual engine::Task<> Hide() { return {}; }
  virtual bool IsAlignedToTop() const { return false; }
  // A height of 0 means that a layout which subtracts the banner from the screen loses no space.
  virtual float GetAdHeight() const { return 0; }
  virtual float GetAdHeightInPercentage() const { return 0; }
};

// ---------------------------------------------------------------- social

class ISocialNetworkService {
 public:
  virtual ~ISocialNetworkService() = default;
  virtual void Init() { Tell("Init"); }
  virtual void Login() { Tell("Login"); }
  virtual void Logout() { Tell("Logout"); }
  virtual void GetFriendList() { Tell("GetFriendList"); }
  virtual void Publish() { Tell("Publish"); }
  virtual void RequestPhoto(const std::string& id, int width, int height) { Tell("RequestPhoto"); }
  virtual void FacebookNotificationRequest(const std::string& message, const std::string& title,
                                           const std::string& data, const std::vector<std::string>& recepient) {
    Tell("RecommendToFriends");
  }
  virtual void GetPermissions() { Tell("GetPermissions"); }
  virtual void InviteFriends() { Tell("InviteFriends"); }

  // Plain state for an implementation to fill. The default methods do not touch it, so after the
  // default Login IsLoggedIn is still false and UserId still empty.
  bool IsInitialized = false, IsLoggedIn = false;
  std::string UserId, AppId, UserToken, UserName, Email, PhotoUrl;

 private:
  // The text is passed as an argument to a fixed format, so braces in it would be printed and not
  // read as placeholders.
  static void Tell(const char* what) { CoreLogger::LogDebug("NullSocialNetworkProvider", "{}", what); }
};

// The default methods log their call and do nothing more. Signing in therefore leaves
// IsAuthenticated false and SocialId empty.
class ISocialService {
 public:
  virtual ~ISocialService() = default;
  virtual void Init() { Tell("init called"); }
  virtual void Authenticate() { Tell("authenticate user called"); }
  virtual void SignOut() { Tell("sign out"); }
  virtual void ReportProgress(const std::string& achievementId, double progress) {
    // The numbers pick the arguments by position: id "a1" with progress 12.5 is logged as
    // "reporting achievement a1: 12.5".
    Tell("reporting achievement {0}: {1}", achievementId, progress);
  }
  virtual void ResetAllAchievements() { Tell("resetting achievements"); }
  virtual void SetPlayerScore(const std::string& leaderboardId, std::int64_t score) {
    Tell("reporting for leaderboard {0}: {1}", leaderboardId, score);
  }
  virtual void ShowLeaderboard() { Tell("Leaderboard showing"); }
  virtual void ShowAchievements() { Tell("Achievements showing"); }
  virtual bool IsAuthenticated() const { return false; }
  virtual std::string SocialId() const { return {}; }

  // The default Authenticate and SignOut raise neither event, so a listener must not hold up the
  // game until one arrives.
  Event<bool> onAuthenticateEvent;
  Event<> onSignOutEvent;

 private:
  // The format string is checked against the argument types when compiling, so a placeholder
  // without an argument is a build error and not a failure at run time. Arguments are forwarded,
  // which spares copies of the strings.
  template <class... Args>
  static void Tell(fmt::format_string<Args...> format, Args&&... args) {
    CoreLogger::LogDebug("NullSocialProvider", format, std::forward<Args>(args)...);
  }
};

enum class RateUsDialogResult { Rate, Later, Close };

// The three questions are answered with false, so a caller that asks ShouldShowRateUs first does
// not go on to show the dialog.
class IRateUsService {
 public:
  virtual ~IRateUsService() = default;
  virtual bool SmallSatisfactionPointReached() { return Tell("SmallSatisfactionPointReached"); }
  virtual bool LargeSatisfactionPointReached() { return Tell("LargeSatisfactionPointReached"); }
  virtual bool ShouldShowRateUs() { return Tell("ShouldShowRateUs"); }
  virtual void Show(bool userAction) { Tell("Show"); }
  virtual void DialogResultEvent(RateUsDialogResult result, bool neverShow, bool userAction) {}
  virtual void SetActive(bool active) { Tell("SetActive"); }

 private:
  // The comma operator runs the log call first and then yields false. One helper thus serves both
  // kinds of method: those returning bool pass the value on, the void ones drop it.
  static bool Tell(const char* what) { return engine::Log("NullRateUsService : {}", what), false; }
};

class IShareService {
 public:
  virtual ~IShareService() = default;
  virtual void Init() { engine::Log("NullShareServiceProvider - Initialisaion complete"); }
  virtual void ShareWithImage(const std::string& shareSubject, const std::string& shareBodyText,
                              const std::string& appStoreUrl, const std::string& shareHeadLine) {
    engine::Log("NullShareServiceProvider - Sharing an image");
  }
};

// ---------------------------------------------------------------- the rest

class INotificationService {
 public:
  virtual ~INotificationService() = default;
  // True from the start, so callers that check it before posting are not held back even if
  // Initialize was not called.
  virtual bool IsInitialised() const { return true; }
  // Logs, then yields true through the comma operator, so the default counts as a successful
  // start.
  virtual bool Initialize() { return engine::Log("Init Notification Service"), true; }
  // Neither the text nor the id is kept, so a later cancel or hide with the same id has nothing to
  // act on and just logs.
  virtual void PostNotification(const std::string& title, const std::string& text, int id,
                                const std::string& notificationProfile) {
    engine::Log("post Notification");
  }
  virtual void ScheduleNotification(engine::DateTime triggerDateTime, const std::string& title, const std::string& text,
                                    int id, const std::string& notificationProfile) {
    engine::Log("schedule Notification");
  }
  virtual void ScheduleNotificationRepeating(engine::DateTime firstTriggerDateTime, int intervalSeconds,
                                             const std::string& title, const std::string& text, int id,
                                             const std::string& notificationProfile) {
    engine::Log("schedule repeating Notification");
  }
  // Reads back what SetNotificationsEnabled stored. The other default methods do not consult it,
  // so posting while disabled still writes its log line.
  virtual bool NotificationsEnabled() const { return enabled_; }
  virtual void SetNotificationsEnabled(bool enabled) { enabled_ = enabled; }
  virtual void CancelNotification(int id) { engine::Log("cancel Notification id: {}", id); }
  virtual void HideNotification(int id) { engine::Log("hide Notification id: {}", id); }
  virtual void CancelAllNotifications() { engine::Log("cancel all Notifications"); }
  virtual void HideAllNotifications() { engine::Log("hide all Notifications"); }
  // Stays 0 whatever was given to SetBadge, which stores nothing.
  virtual int GetBadge() const { return 0; }
  virtual void SetBadge(int badgeNumber) {}

 private:
  // Held in memory only, so a new instance starts enabled again whatever was chosen before.
  bool enabled_ = true;
};

class IAnalyticsService {
 public:
  virtual ~IAnalyticsService() = default;
  // A bit mask: the value 2 has just the second bit set, while 3 would set the first two. It is
  // read at each call, so changing it redirects later events that name no targets.
  std::int64_t Targets = 2;  // of events that name none; bits, see QVPAnalytics
  // Not virtual: it fills in Targets and passes on to the overload below, so a provider overrides
  // just that one. An override hides this shorter form when called through the derived type,
  // unless a using-declaration brings it back; calls through the interface are unaffected.
  void LogEvent(const std::string& eventName, const Json& eventParams, bool timed) {
    LogEvent(Targets, eventName, eventParams, timed);
  }
  // Parameters are the members of an object.
  virtual void LogEvent(std::int64_t targets, const std::string& eventName, const Json& eventParams, bool timed) {
    engine::Log("NullAnalyticsProvider - LogEvent : {}", eventName);
  }
  // Takes no targets, so an implementation has the name and parameters to tell which timed event
  // ends.
  virtual void EndLogEvent(const std::string& eventName, const Json& eventParams) {
    engine::Log("NullAnalyticsProvider - EndLogEvent : {}", eventName);
  }
};

}  // namespace framework
