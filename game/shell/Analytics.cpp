#include "game/shell/Analytics.h"

namespace game {

using engine::Json;

void GameDDNAManager::AddListeners() {
  routes_ = milestones_->Connect(this, &GameDDNAManager::DDNARoute);
}

void GameDDNAManager::DDNARoute(DDNAType type, const std::vector<engine::Json>& values) {
  if (type == DDNAType::levelup) HandleLevelUp();
  if (type == DDNAType::showCompleted) HandleShowComplete(values.at(0).AsText());
  if (type == DDNAType::NewTutorialStepComplete)
    HandleTutorialStep(engine::FromJson<int>(values.at(0)), values.at(1).AsBool());
}

void GameDDNAManager::HandleLevelUp() {
  const std::string level = fmt::format("level{}", gameRecordStateModel->Level());
  analytics_->LogEventDeltaDNA("levelUp", Json::MakeObject({{"levelUpName", level}}));
}

void GameDDNAManager::HandleShowComplete(const std::string& show) {
  analytics_->LogEventDeltaDNA("showCompleted",
                               Json::MakeObject({{"userLevel", gameRecordStateModel->Level()}, {"showName", show}}));
}

// Names repeat, so a step is remembered with its number. It is saved with the next change of the record.
void GameDDNAManager::HandleTutorialStep(int stepID, bool mandatory) {
  const std::string name = GameDDNADefineExtention::StepName(stepID), key = fmt::format("{}_{}", stepID, name);
  GameFTUEData& guide = gameRecordStateModel->FTUEData();
  if (guide.CheckDDNAIsSend(key)) return;
  analytics_->LogEventDeltaDNA("tutorialStep", Json::MakeObject({{"tutorialName", "FTUE"},
                                                                 {"stepType", mandatory ? "mandatory" : "optional"},
                                                                 {"tutorialStepID", stepID},
                                                                 {"tutorialStepName", name}}));
  guide.SetDDNASendDic(key);
}

}  // namespace game
