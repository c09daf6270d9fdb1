#include "game/shell/Analytics.h"

namespace game {

using engine::Json;

namespace {

constexpr const char* stepNames[] = {
    "select_dress",    "select_shoes",       "complete_dressup",      "select_design1",   "select_design2",
    "take_picture1",   "take_picture2",      "take_picture3",         "take_picture4",    "score_close",
    "collect_reward",  "unlock_studio",      "open_orders",           "start_production", "order_rush",
    "order_collect",   "open_map",           "london_select",         "london_register",  "close_trendypopup",
    "dress_design",    "cotton_select",      "fabric_next",           "pattern_apply",    "pattern_next",
    "sticker_apply",   "sticker_next",       "addon_apply",           "addon_next",       "go_to_model_hire",
    "hire_model_1",    "go_to_london_show",  "london_picture1",       "london_picture2",  "london_picture3",
    "london_picture4", "london_score_close", "london_collect_reward", "open_map",         "barcelon_select",
    "unlock_shop",     "barcelona_register", "bonus_design",          "dress_design",     "hire_model_1",
    "hire_model_2",    "go_to_second_show",
};

}  // namespace

std::string GameDDNADefineExtention::StepName(int stepID) {
  return stepID >= 1 && stepID <= static_cast<int>(std::size(stepNames)) ? stepNames[stepID - 1] : "";
}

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
