#include "framework/online/SessionStart.h"

#include "framework/kernel/GameApplication.h"

namespace framework {

namespace {

constexpr auto location = ApplicationLocation::AppLoaded;

const char* Word(bool value) {
  return value ? "True" : "False";
}

}  // namespace

void ShowBannersCommand::Execute() {
  engine::Log("ShowBannersCommand - Banners Active: {}", Word(bannerAds_->IsActive()));
  if (bannerAds_->IsActive()) bannerAds_->Show();
}

void ShowSessionStartCommand::Execute() {
  engine::Log("ShowSessionStartCommand: Attempting to show start if available");
  const bool onFirstSession = parameters_->GetBool("ShowSessionStartOnFirstSession", true);
  const int launches = preferences_->GetValue("TimesLaunched", 1);
  engine::Log("ShowSessionStartOnFirstSession :{}", Word(onFirstSession));
  engine::Log("App Launch count : {}", launches);
  if (launches <= 1 && !onFirstSession)
    return engine::Log("ShowSessionStartCommand: skipping show in first game session");

  Retain();
  const auto isReady = [locations = locationManager_.Share()] { return locations->IsReady(location); };
  kernel_->FromPredicate(isReady, "session start")
      ->Start(this, [this](TaskEnding) { Open(); }, parameters_->GetFloat("SessionStartTimeOut", 10));
}

void ShowSessionStartCommand::Open() {
  closed_ = locationClosedSignal_->Connect(this, [this](const LocationResult& result) {
    if (result.location == location) OnClosed();
  });
  OpenLocation(*locationManager_, location, this, [this](const LocationResult& result) {
    engine::Log("ShowSessionStartCommand - result: {}", Word(result.success));
    if (!result.success && closed_.IsConnected()) OnClosed();
  });
}

void ShowSessionStartCommand::OnClosed() {
  closed_.Disconnect();
  engine::Log("ShowSessionStartCommand - SessionStart Location closed");
  engine::Log("ShowSessionStartCommand - after attempt to show session start, requesting banners to show");
  requestBannersSignal_->Dispatch();
  Release();
}

}  // namespace framework
