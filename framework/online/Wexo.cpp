/*
 * Starts the publisher's core, passes its session events on as a signal, and keeps the player's
 * age in both the preferences and the privacy settings. SetupWexoCommand retains itself, runs Init
 * under a guard and releases when the task has settled or the time limit has passed.
 */
#include "framework/online/Wexo.h"

#include "engine/device/Clock.h"
#include "engine/frame/World.h"
#include "framework/kernel/GameApplication.h"

namespace framework {

engine::Task<> WexoCoreInitializer::Init() {
  // Connected before Setup, so that a session beginning during Setup is passed on too.
  sessions_ = core_->OnNewQVPSessionEvent.Connect([signal = wexoSessionStartSignal_.Share()] {
    engine::Log("WexoCoreInitialzer : WEXO is Ready - attempting to display session start");
    signal->Dispatch();
  });
  if (core_->IsPresent()) {
    engine::Log("--------- Initializing WEXO Core");
    core_->Setup();
  }
  return engine::Task<>::Resolved();
}

namespace {

constexpr const char* ageKey = "WexoAudienceProvider_playerAge";

}  // namespace

void WexoAudienceProvider::SetBirthYear(int birthYear) {
  // Counts whole calendar years: born in 2015, the player is 9 throughout 2024, even before his
  // birthday.
  SetAge(clock_->Local().Fields().year - birthYear);
}

void WexoAudienceProvider::SetAge(int age) {
  preferences_->SetValue(ageKey, age);
  preferences_->Save();
  // The privacy settings get the same age, since GetAudienceMode asks them and not the stored
  // value.
  privacy_->SetAge(age);
}

int WexoAudienceProvider::GetAge() const {
  return preferences_->GetValue(ageKey, -1);
}

AudienceMode WexoAudienceProvider::GetAudienceMode() const {
  return privacy_->ShouldShowAgeGate() ? AudienceMode::MIXED_UNKNOWN : AudienceMode::CHILDREN;
}

void SetupWexoCommand::Execute() {
  Log("Execute");
  Retain();
  // Begins as resolved, so if Init fails before giving a task, the wait below ends at once.
  auto ready = engine::Task<>::Resolved();
  engine::World::Guard([&] { ready = wexoCoreInitializer_->Init(); });
  constexpr float longest = 10;
  kernel_->FromPredicate([ready] { return ready.IsSettled(); }, "publisher set-up")
      ->Start(this, [this](TaskEnding) { kernel_->TryStep([this] { Release(); }); }, longest);
}

}  // namespace framework
