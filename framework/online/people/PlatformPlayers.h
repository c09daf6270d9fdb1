// Players of the platform that the game runs on (its achievements and leaderboards) and of social networks: how they
// sign in, and what that brings to the game server.
#pragma once

#include "framework/online/people/SocialSync.h"
#include "framework/online/publishing/ServiceButtons.h"

namespace framework {

// ---------------------------------------------------------------- the platform

struct SocialServiceAuthenticateSignal : engine::Signal<bool, const std::string& /*user*/> {};

// Tells of the first attempt to sign in since the start.
class SocialServiceEvents : public engine::Alive {
 public:
  void PostConstruct();

 private:
  void OnAuthenticate(bool success);
  Inject<SocialServiceAuthenticateSignal> authenticateSignal_;
  Inject<ISocialService> socialService_;
  Connection signIns_;
};

class SocialServiceAuthenticateCommand : public GameCommand<> {
 public:
  void Execute() override;

 private:
  Inject<ISocialService> socialService_;
  Inject<SocialSync> socialSync_;
  Inject<engine::Device> device_;
};

// Whoever wants to see one of the platform's pages asks by these.
struct RequestShowAchievementsSignal : engine::Signal<> {};
struct RequestShowLeaderboardSignal : engine::Signal<> {};

class ShowAchievementsCommand : public GameCommand<> {
 public:
  void Execute() override { socialService_->ShowAchievements(); }

 private:
  Inject<ISocialService> socialService_;
};
class ShowLeaderboardButtonCommand : public GameCommand<> {
 public:
  void Execute() override { socialService_->ShowLeaderboard(); }

 private:
  Inject<ISocialService> socialService_;
};

// Asks for a page of the platform. Whoever is not signed in does that first, and taps again.
class PlatformButtonView : public ServiceButtonView {
 protected:
  bool NeedsConnection() const override { return true; }
  void Act() override;
  virtual void Request() = 0;

 private:
  Inject<ISocialService> socialService;
  Inject<engine::Device> device_;
};
class LeaderboardButtonView : public PlatformButtonView {
  void Request() override { requestShowLeaderboardSignal->Dispatch(); }
  Inject<RequestShowLeaderboardSignal> requestShowLeaderboardSignal;
};
class AchievementsButtonView : public PlatformButtonView {
  void Request() override { requestShowAchievementsSignal->Dispatch(); }
  Inject<RequestShowAchievementsSignal> requestShowAchievementsSignal;
};

// The notice that there is no internet: wide on a wide screen, and broad on a high one.
class SocialNotConnectedCanvas : public BaseModalView {
 public:
  Ref<SceneObject> mainPanelRect;
  FIELDS(SocialNotConnectedCanvas, mainPanelRect)

 protected:
  void OnUpdate(float seconds) override;
};

// ---------------------------------------------------------------- a social network

// Its provider tells these: that somebody has logged in or not, what her address is, and what became of a message to
// her friends.
struct SocialNetworkLoginCompletedSignal : engine::Signal<bool> {};
struct SocialNetworkUserEmailReadySignal : engine::Signal<const std::string&> {};
struct SocialNetworkAppRequestSignal : engine::Signal<bool /*succeeded*/, const std::string& /*result*/> {};

class SocialNetworkAuthenticateCommand : public GameCommand<bool> {
 public:
  void Execute(bool isLoggedIn) override;

 private:
  Inject<ISocialNetworkService> socialNetworkService_;
  Inject<SocialSync> socialSync_;
  Inject<SocialStateModel> socialStateModel_;
};

class SocialNetworkUserEmailReadyCommand : public GameCommand<const std::string&> {
 public:
  void Execute(const std::string& email) override { socialStateModel_->SetEmail(email); }

 private:
  Inject<SocialStateModel> socialStateModel_;
};

class SocialNetworkAppRequestResultCommand : public GameCommand<bool, const std::string&> {
 public:
  void Execute(bool, const std::string& result) override { ShowAppRequestDialog(result); }
  void ShowAppRequestDialog(const std::string& result);

 private:
  Inject<IGeneralDialogService> generalDialog_;
  Inject<GameApplication> kernel_;
};

class FacebookLoginButtonView : public ServiceButtonView {
 public:
  bool HideAfterLogin = false, DisableAfterLogin = false;
  FIELDS(FacebookLoginButtonView, HideAfterLogin, DisableAfterLogin)

 protected:
  void AddListeners() override;
  bool NeedsConnection() const override { return true; }
  void Act() override;

 private:
  bool IsLoggedInAndVerified() const;
  void UpdateUIAfterLogin();
  Inject<ISocialNetworkService> socialNetwork;
  Inject<SocialStateModel> socialStateModel;
  Inject<SocialNetworkLoginCompletedSignal> loginCompletedSignal;
  Connection logins_;
};

class InviteFriendsButtonView : public ServiceButtonView {
 protected:
  bool NeedsConnection() const override { return true; }
  void Act() override;

 private:
  Inject<ISocialNetworkService> socialNetwork;
};

}  // namespace framework
