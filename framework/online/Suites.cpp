/*
 * Registers three suites of hand-run tests that call the publisher's services and report what came
 * of it. Each suite builds its list in PostConstruct from its injected services, pairing a name
 * with an action and, where needed, a precondition. The actions report through a TestDone
 * callback, either at once or when a task or signal answers. Where success can be seen only on the
 * screen, the result is Inconclusive and tells the tester what to expect.
 */
#include "framework/online/Suites.h"

#include "engine/device/Device.h"
#include "framework/online/Ads.h"
#include "framework/online/live/Teams.h"
#include "framework/online/people/Countries.h"
#include "framework/online/people/SocialSync.h"
#include "framework/sync/NetworkCheck.h"
#include "framework/util/TestSuites.h"

namespace framework {
namespace {

using enum TestCaseResultCode;

// What held when the suite was opened: an ad that is ready then stays offered.
std::vector<TestPrecondition> Snapshot(bool isMet, std::string otherwise) {
  // The lambda captures the bool by value, so the condition is fixed when the list is built. If it
  // was false then, an ad that loads later does not change it, and the suite has to be built anew.
  return {{[isMet] { return isMet; }, std::move(otherwise)}};
}

// Derives from Alive so that the callbacks given to Then and Once can be bound to this suite.
class PublishingTestSuite : public TestSuite, public engine::Alive {
 public:
  void PostConstruct() {
    const auto isReady = [this](const char* location) { return locationManager->IsReady(location); };
    const auto video = [this](const TestDone& done) { TestShowRewardedAds(done); };
    AddTest("Show Session Start", video,
            Snapshot(isReady(ApplicationLocation::AppLoaded), "Session Start location is not ready"));
    AddTest("Show Rewarded Ads", video, Snapshot(rewardedAds->IsAdReady(), "Rewarded ads are not ready"));
    AddTest(
        "Show Interstitial", [this](const TestDone& done) { TestShowInterstitial(done); },
        Snapshot(isReady(ApplicationLocation::SceneTransitions), "Scene Transitions location is not ready"));
    // Taken once and given to both banner tests, so they agree on whether banners were active.
    const auto banners = Snapshot(bannerAds->IsActive(), "Banner ads are not active");
    AddTest("Show Banners", [this](const TestDone& done) { Await(bannerAds->Show(), done); }, banners);
    AddTest("Hide Banners", [this](const TestDone& done) { Await(bannerAds->Hide(), done); }, banners);
    AddTest(
        "MoreApps", [this](const TestDone& done) { TestMoreApps(done); },
        Snapshot(isReady(ApplicationLocation::MoreApps), "More apps location is not ready"));
  }

 private:
  static TestCaseResult Shown(bool success) {
    return TestCaseResult::CreateFromCondition(success, "Successfully shown", "Failed to show");
  }
  // The task carries no value, so its completion is itself the success; a task that does not
  // complete gives no result.
  void Await(const engine::Task<>& change, const TestDone& done) {
    change.Then(this, [done] { done(Shown(true)); });
  }
  void TestShowRewardedAds(const TestDone& done) {
    rewardedAds->ShowAd().Then(this, [done](bool watched) { done(Shown(watched)); });
  }
  void TestShowInterstitial(const TestDone& done) {
    // Connected before the request is dispatched, since the answer may come during Dispatch. Once
    // ends the connection after the first answer, so interstitials shown later do not report to
    // this test again.
    interstitialDoneSignal->Once(this, [done](const LocationResult& result) { done(Shown(result.success)); });
    requestInterstitialSignal->Dispatch("");
  }
  void TestMoreApps(const TestDone& done) {
    // Asks again at the time of the run, unlike the precondition, which keeps the answer from when
    // the list was built. The result is reported before the shelf is requested, so it speaks of
    // availability and not of what the shelf did.
    done(TestCaseResult::CreateFromCondition(locationManager->IsReady(ApplicationLocation::MoreApps),
                                             "More Apps Available", "More Apps Unavailable"));
    requestAppShelfSignal->Dispatch();
  }

  Inject<IRewardedAds> rewardedAds;
  Inject<ILocationManager> locationManager;
  Inject<IBannerAds> bannerAds;
  Inject<RequestAppShelfSignal> requestAppShelfSignal;
  Inject<RequestInterstitialSignal> requestInterstitialSignal;
  Inject<InterstitialDoneSignal> interstitialDoneSignal;
};

class SocialTestSuite : public TestSuite {
 public:
  void PostConstruct() {
    const bool isAndroid = device->Platform() == engine::PlatformKind::Android;
    // Takes a pointer to a member of the interface, so one helper covers every operation without
    // parameters, and the call is still virtual and reaches the bound provider. The inner lambda
    // copies the pointer and the expected text because it runs after PostConstruct has returned.
    const auto add = [&](std::string name, void (ISocialService::*operation)(), const char* expected) {
      AddTest(
          std::move(name),
          [this, operation, expected](const TestDone& done) {
            ((*socialService).*operation)();
            // Reported as soon as the call returns: the service gives no answer here, so the
            // tester must compare the screen with the expected text.
            done({Inconclusive, expected});
          },
          Snapshot(networkCheck->HasInternetConnection(), "No network connection"));
    };
    add(isAndroid ? "Connect to GooglePlay" : "Connect to Game Center", &ISocialService::Init,
        "Expecting user to see native UI notifying of connection");
    add("Show Leaderboard", &ISocialService::ShowLeaderboard, "Expecting user to see native UI popup");
    add("Show Achievements", &ISocialService::ShowAchievements, "Expecting user to see native UI popup");
    add("Sign Out", &ISocialService::SignOut, "Expecting nothing to be seen");
    AddTest("Friends' Scores", [this](const TestDone& done) { TestFriendsScores(done); }, {}, "In the first level");
  }

 private:
  // Those that are known, and again when the server has sent others.
  void TestFriendsScores(const TestDone& done) {
    // May report more than once in a run: first with the known scores, then for each update.
    const auto tell = [this, done] {
      const auto known = scores->GetScores("1");
      // Compares by score through the projection. With no scores it returns end, which must be
      // tested before best is read. Scores of 120, 300 and 45 give "3, the best 300".
      const auto best = std::ranges::max_element(known, {}, &ScoreData::score);
      done(best == known.end() ? TestCaseResult{Inconclusive, "No scores yet"}
                               : TestCaseResult{Success, fmt::format("{}, the best {}", known.size(), best->score)});
    };
    // Connected before the refresh is asked for, so that a prompt answer is not missed. The
    // connection is kept in a member because updates can arrive after this method has returned.
    changes_ = scoresUpdated->Connect([tell](const auto&) { tell(); });
    tell();
    socialSync->RefreshRelationsScores("1");
  }

  Inject<SocialSync> socialSync;
  Inject<RelationshipScoreStateModel> scores;
  Inject<RelationshipsScoresUpdateSignal> scoresUpdated;
  Inject<ISocialService> socialService;
  Inject<NetworkCheck> networkCheck;
  Inject<engine::Device> device;
  Connection changes_;
};

class TeamsTestSuite : public TestSuite, public engine::Alive {
 public:
  void PostConstruct() {
    AddTest("Get Country", [this](const TestDone& done) {
      // Both ways out report: a name ends the test as Success, a reason as Failure with that
      // reason as its text.
      regionalService->GetCountryName(true)
          .Then(this, [done](const std::string& name) { done({Success, "Country name:" + name}); })
          .Catch(this, [done](const std::string& why) { done({Failure, why}); });
    });
    AddTest("Get Teams by name", [this](const TestDone&) {
      teamSyncService->GetTeamsByName("I").Then(this, [](const std::vector<TeamData>& teams) {
        for (const TeamData& team : teams) engine::Log("{}", engine::ToText(team));
      });
    });
  }

 private:
  Inject<RegionalService> regionalService;
  Inject<TeamSyncService> teamSyncService;
};

}  // namespace

// The context must be able to supply TestSuites when this is called, as the pointer is
// dereferenced straight away.
void AddOnlineSuites(Context& main) {
  TestSuites& suites = *main.Get<TestSuites>();
  suites.Add<PublishingTestSuite>("Publishing");
  suites.Add<TeamsTestSuite>("Teams");
  suites.Add<SocialTestSuite>("Social");
}

}  // namespace framework
