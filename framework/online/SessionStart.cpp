/*
 * Opens the AppLoaded location at the start of a session and asks for banners once it has closed.
 * Execute first decides from a parameter and the launch count whether to show anything. If so, it
 * retains the command, and the handle's Closed signal later dispatches the banner request and
 * releases it.
 */
#include "framework/online/SessionStart.h"

namespace framework {

namespace {

const char* Word(bool value) {
  return value ? "True" : "False";
}

}  // namespace

void ShowSessionStartCommand::Execute() {
  engine::Log("ShowSessionStartCommand: Attempting to show start if available");
  const bool onFirstSession = parameters_->GetBool("ShowSessionStartOnFirstSession", true);
  const int launches = preferences_->GetValue("TimesLaunched", 1);
  engine::Log("ShowSessionStartOnFirstSession :{}", Word(onFirstSession));
  engine::Log("App Launch count : {}", launches);
  // Both conditions are needed: launch 1 with the parameter off is skipped, while launch 2, or
  // launch 1 with it on, goes ahead.
  if (launches <= 1 && !onFirstSession)
    return engine::Log("ShowSessionStartCommand: skipping show in first game session");

  Retain();
  popupHandle_ = locationManager_->Get(ApplicationLocation::AppLoaded);
  // Connected before Open because a handle may close while Open is still running, as the null one
  // does; a later connection would miss it and the command would stay retained.
  popupHandle_->Closed.Once(this, [this](const LocationResult&) {
    engine::Log("ShowSessionStartCommand - SessionStart Location closed");
    engine::Log("ShowSessionStartCommand - after attempt to show session start, requesting banners to show");
    requestBannersSignal_->Dispatch();
    Release();
  });
  popupHandle_->Open(
      [](const LocationResult& result) { engine::Log("ShowSessionStartCommand - result: {}", Word(result.success)); },
      parameters_->GetFloat("SessionStartTimeOut", 10));
}

}  // namespace framework
