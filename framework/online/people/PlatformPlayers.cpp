#include "framework/online/people/PlatformPlayers.h"

#include "engine/device/Device.h"
#include "engine/device/PlayerText.h"
#include "engine/frame/World.h"
#include "engine/ui/Interface.h"
#include "framework/kernel/GameApplication.h"

namespace framework {

// ---------------------------------------------------------------- the platform

void SocialServiceEvents::PostConstruct() {
  if (socialService_->IsAuthenticated()) return OnAuthenticate(true);
  signIns_ = socialService_->onAuthenticateEvent.Connect(this, &SocialServiceEvents::OnAuthenticate);
}

void SocialServiceEvents::OnAuthenticate(bool success) {
  signIns_.Disconnect();
  authenticateSignal_->Dispatch(success, success ? socialService_->SocialId() : "");
}

void SocialServiceAuthenticateCommand::Execute() {
  if (!socialService_->IsAuthenticated()) return;
  const bool isAndroid = device_->Platform() == engine::PlatformKind::Android;
  socialSync_->ConnectToNetwork({.network = isAndroid ? SocialNetwork::PlayServices : SocialNetwork::GameCenter,
                                 .userId = socialService_->SocialId()});
}

void PlatformButtonView::Act() {
  if (socialService->IsAuthenticated()) return Request();
  socialService->Authenticate();
  if (device_->Platform() == engine::PlatformKind::Ios) networkCheck->ShowNoSocialServicePopup();
}

void SocialNotConnectedCanvas::OnUpdate(float) {
  const glm::vec2 screen = GetWorld().interface->Window();
  engine::Pane& panel = *mainPanelRect->GetPane();
  screen.y > screen.x ? panel.SetAnchors({0.1f, 0.3f}, {0.9f, 0.7f}) : panel.SetAnchors({0.2f, 0.2f}, {0.8f, 0.8f});
  panel.SetOffsets(glm::vec2(0), glm::vec2(0));
}

// ---------------------------------------------------------------- a social network

void SocialNetworkAuthenticateCommand::Execute(bool isLoggedIn) {
  Log("Execute IsLoggedIn {}", isLoggedIn ? "True" : "False");
  socialStateModel_->SetWaitingForSocialLogin(false);
  if (!isLoggedIn) return;
  const ISocialNetworkService& user = *socialNetworkService_;
  socialSync_->ConnectToNetwork({.network = SocialNetwork::Facebook,
                                 .email = user.Email,
                                 .photoUrl = user.PhotoUrl,
                                 .userName = user.UserName,
                                 .userId = user.UserId,
                                 .userToken = user.UserToken,
                                 .initiatedByUser = true});
}

void SocialNetworkAppRequestResultCommand::ShowAppRequestDialog(const std::string& result) {
  const std::string title = engine::PlayerText(kernel_->GetWorld().machine, "Notification");
  generalDialog_->Show({.title = title, .message = result}, true, false, false);
}

void FacebookLoginButtonView::AddListeners() {
  logins_ = loginCompletedSignal->Connect(this, [this](bool isLoggedIn) {
    if (isLoggedIn) UpdateUIAfterLogin();
  });
}

void FacebookLoginButtonView::UpdateUIAfterLogin() {
  if (HideAfterLogin) return Object().SetActive(false);
  auto* button = Object().Get<engine::Button>();
  if (DisableAfterLogin && button) button->interactable = false;
}

bool FacebookLoginButtonView::IsLoggedInAndVerified() const {
  return socialNetwork->IsLoggedIn && socialStateModel->GetFacebookId() == socialNetwork->UserId;
}

void FacebookLoginButtonView::Act() {
  if (IsLoggedInAndVerified()) return Log("already logged in");
  socialStateModel->SetWaitingForSocialLogin(true);
  socialNetwork->Login();
}

void InviteFriendsButtonView::Act() {
  socialNetwork->IsLoggedIn ? socialNetwork->InviteFriends() : socialNetwork->Login();
}

}  // namespace framework
