#include "app/showroom/ServiceDesk.h"

#include "engine/frame/World.h"
#include "framework/online/Wexo.h"
#include "framework/online/economy/Currency.h"
#include "framework/online/people/Countries.h"
#include "framework/online/people/PlatformPlayers.h"
#include "framework/online/publishing/Notifications.h"
#include "framework/online/publishing/RateUs.h"
#include "framework/online/publishing/Reports.h"
#include "framework/scene/ModalHandles.h"
#include "studio/core/PluginManager.h"

namespace app {
namespace {

using namespace framework;

class ServiceDesk : public GameView {
 public:
  Ref<engine::Text> words;
  FIELDS(ServiceDesk, words)
  OPERATIONS(ServiceDesk, ShowInterstitial, SwitchBanner, StartSession, TellCountry, AskForRating, Remind, Ask,
             ShowPolicy)

  void ShowInterstitial() {
    reports_->ReportGenericEvent(GeneralAnalyticsEvents::AdShow);
    interstitials_->Dispatch("");
  }
  void SwitchBanner() { banners_->IsShowing() ? banners_->Hide() : banners_->Show(); }
  void StartSession();
  void TellCountry();
  void AskForRating();
  void Remind();
  void Ask();
  void ShowPolicy() {
    Say("A page for grown-ups opens: {}", studio::pages::PrivacyPolicy), device_->showPrivacyPolicy();
  }

 protected:
  void AddListeners() override;

 private:
  template <class... Args>
  void Say(fmt::format_string<Args...> format, Args&&... args) {
    words->text = fmt::format(format, std::forward<Args>(args)...);
  }
  template <class SignalType, class Listener>
  void Hear(const Inject<SignalType>& signal, Listener listener) {
    listening_.push_back(signal->Connect(this, std::move(listener)));
  }

  Inject<studio::PavoGlobalData> game_;
  Inject<WexoSessionStartSignal> sessions_;
  Inject<AnalyticsEvents> reports_;
  Inject<RequestInterstitialSignal> interstitials_;
  Inject<InterstitialDoneSignal> interstitialDone_;
  Inject<LocationClosedSignal> closed_;
  Inject<RewardedAdResultSignal> videoWatched_;
  Inject<BannerAdsShownSignal> bannerShown_;
  Inject<BannerAdsHiddenSignal> bannerHidden_;
  Inject<SocialNetworkLoginCompletedSignal> loggedIn_;
  Inject<SocialSyncCompletedSignal> linked_;
  Inject<IBannerAds> banners_;
  Inject<IRateUsService> rating_;
  Inject<ISocialNetworkService> network_;
  Inject<RegionalService> region_;
  Inject<ILocalNotificationServices> reminders_;
  Inject<engine::WallClock> clock_;
  Inject<studio::PavoPluginManager> device_;
  Inject<CurrencyStateModel> purse_;
  std::vector<Connection> listening_;
};

void ServiceDesk::AddListeners() {
  Hear(interstitialDone_, [this](const LocationResult& result) {
    Say("{}", result.success ? "The ad is over." : "No ad just now: they leave three minutes in between.");
  });
  Hear(closed_, [this](const LocationResult& result) { Say("Nothing is shown at {} any more.", result.location); });
  Hear(videoWatched_, [this](bool watched, const GameElementData&) {
    Say("{}: the publisher's purse holds {} coins.", watched ? "Watched to the end" : "Not watched",
        purse_->GetCurrencyAmount(CurrenciesType::soft));
  });
  Hear(bannerShown_, [this] { Say("A banner is there, and this line makes room for it."); });
  Hear(bannerHidden_, [this] { Say("The banner has gone."); });
  Hear(loggedIn_, [this](bool) { Say("Signed in as {}.", network_->UserName); });
  Hear(linked_, [this] {
    if (!network_->IsLoggedIn) return;
    Say("Signed in to {} as {}, and this studio stays.", GetSocialNetworkName(SocialNetwork::Facebook),
        network_->UserName);
  });
}

void ServiceDesk::StartSession() {
  game_->m_GamePlayIsStarted = true;  // before that the publisher shows nothing
  sessions_->Dispatch();
}

void ServiceDesk::TellCountry() {
  region_->GetCountryName(false)
      .Then(this, [this](const std::string& name) { Say("The game server sees you in: {}.", name); })
      .Catch(this, [this](const std::string&) { Say("Only a game server knows that: start with --server."); });
}

void ServiceDesk::AskForRating() {
  if (!rating_->ShouldShowRateUs()) return Say("The player has been asked already, or wants no more questions.");
  GetWorld().contexts.Find("game")->Make<ShowRateUsCommand>()->Execute();
}

void ServiceDesk::Remind() {
  reminders_->Schedule("Spool Street", "Your gift is waiting", "", clock_->Local() + std::chrono::hours(24));
  Say("Reminders planned: {}. This device shows none.", reminders_->Pending().size());
}

void ServiceDesk::Ask() {
  device_->ShowAlert("A question", "Do you like buttons?", "Yes", "No").Then(this, [this](bool likes) {
    Say("{}", likes ? "She likes buttons." : "She would rather have zips.");
  });
}

// Opens what needs more room than a button.
class PageButton : public ServiceButtonView {
 public:
  std::string page;  // the popup
  FIELDS(PageButton, page)

 protected:
  void Act() override { modals_->Add(std::make_shared<AppModalHandle>(page), true, false); }

 private:
  Inject<IModalityManager> modals_;
};

}  // namespace

void AddServiceDesk(engine::World& world) {
  world.types.Add<PageButton, ServiceDesk>();
}

}  // namespace app
