#include "framework/online/publishing/ServiceButtons.h"

#include "engine/device/Device.h"

namespace framework {

void ServiceButtonView::OnClick() {
  soundManager->PlaySound(soundManager->Map().GeneralButtonClick, SoundLayer::Main, false);
  if (NeedsConnection() && !networkCheck->HasInternetConnection()) return networkCheck->ShowNoConnectionPopup();
  Act();
}

void RewardedAdsButtonView::OnRegister() {
  ServiceButtonView::OnRegister();
  if (rewardedAds->IsAdReady()) return;
  if (hideIfNoVideosAvalable) return Object().SetActive(false);
  if (auto* button = Object().Get<engine::Button>()) button->interactable = false;
}

// ---------------------------------------------------------------- the publisher's other games

void MoreAppsButtonView::OnRegister() {
  ServiceButtonView::OnRegister();
  Refresh();
  if (checkShowAvailabilityLoopLength > 0) StartRoutine(KeepRefreshing());
}

void MoreAppsButtonView::AddListeners() {
  closed_ = locationClosedSignal->Connect(this, [this](const LocationResult& result) {
    if (result.location != ApplicationLocation::MoreApps) Refresh();
  });
}

Routine MoreAppsButtonView::KeepRefreshing() {
  for (int attempt = 0; attempt <= _maxRefreshAttempts; ++attempt) {
    co_await engine::Seconds{checkShowAvailabilityLoopLength};
    Refresh();
  }
}

void MoreAppsButtonView::Return(bool isBack) {
  if (isBack && IsInjected() && networkCheck->HasInternetConnection()) Refresh();
}

void MoreAppsButtonView::Refresh() {
  const bool isReady = locationManager->IsReady(ApplicationLocation::MoreApps);
  const bool isVisible = isReady || !hideIfNotReady;
  auto& group = Object().GetOrAdd<engine::CanvasGroup>();
  group.alpha = isVisible ? 1 : 0;
  group.catchesPointer = isVisible;
  group.interactable = isReady;
}

// ---------------------------------------------------------------- telling friends

void ShareButtonView::Act() {
  const auto text = [this](const char* id) { return generalParameterConfigModel->GetString(id, ""); };
  const bool isIphone = device_->Platform() == engine::PlatformKind::Ios;
  shareService->ShareWithImage(text("ShareSubject"), text("ShareBodyText"),
                               text(isIphone ? "iOSAppStoreUrl" : "GooglePlayAppStoreUrl"), text("ShareHeadLine"));
}

}  // namespace framework
