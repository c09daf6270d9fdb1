// Who the player is for the game server, and how far she has come.
#pragma once

#include "framework/data/Parse.h"
#include "framework/kernel/KernelServices.h"
#include "framework/kernel/Settings.h"
#include "framework/kernel/Views.h"

namespace framework {

class PlayerInfoService {
 public:
  std::string PlayerId() const { return preferences_->GetValue("playerId", "0"); }  // "0" until the first login
  std::int64_t NumericalPlayerId() const { return ParseNumber<std::int64_t>(PlayerId()).value_or(0); }

 private:
  Inject<QVPreferences> preferences_;
};

// Runs when a new level was reached.
class ReportMaxProgressCommand : public GameCommand<int> {
 public:
  void Execute(int levelReached) override {
    Log("Execute : reporting max progress for new level reached - {}", levelReached);
    syncService->ReportMaxProgress(levelReached);
  }

 private:
  Inject<ISyncService> syncService;
};

}  // namespace framework
