// Tells those who watch how the game is played of new levels, finished shows and the steps of the guide. Whoever
// reaches one sends GameDDNASingle; each step counts once for a player.
#pragma once

#include "framework/kernel/Views.h"
#include "game/foundation/GameRecord.h"
#include "game/foundation/Signals.h"
#include "studio/core/Services.h"

namespace game {

class GameDDNAManager : public framework::GameView {
 protected:
  void AddListeners() override;

 private:
  void DDNARoute(DDNAType type, const std::vector<engine::Json>& values);
  void HandleLevelUp();
  void HandleShowComplete(const std::string& show);
  void HandleTutorialStep(int stepID, bool mandatory);

  Inject<GameRecordStateModel> gameRecordStateModel;
  Inject<studio::PavoFlurry> analytics_;
  Inject<GameDDNASingle> milestones_;
  Connection routes_;
};

}  // namespace game
