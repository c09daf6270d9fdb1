#include "game/foundation/Signals.h"

namespace game {
namespace {

struct StepKind {
  const char* name;  // in reports; some repeat
  bool isMandatory;
};

constexpr StepKind steps[] = {
    {"select_dress", false},
    {"select_shoes", false},
    {"complete_dressup", true},
    {"select_design1", true},
    {"select_design2", true},
    {"take_picture1", false},
    {"take_picture2", false},
    {"take_picture3", false},
    {"take_picture4", false},
    {"score_close", true},
    {"collect_reward", true},
    {"unlock_studio", true},
    {"open_orders", true},
    {"start_production", true},
    {"order_rush", false},
    {"order_collect", true},
    {"open_map", true},
    {"london_select", true},
    {"london_register", true},
    {"close_trendypopup", true},
    {"dress_design", true},
    {"cotton_select", false},
    {"fabric_next", true},
    {"pattern_apply", false},
    {"pattern_next", true},
    {"sticker_apply", false},
    {"sticker_next", true},
    {"addon_apply", false},
    {"addon_next", true},
    {"go_to_model_hire", true},
    {"hire_model_1", true},
    {"go_to_london_show", true},
    {"london_picture1", false},
    {"london_picture2", false},
    {"london_picture3", false},
    {"london_picture4", false},
    {"london_score_close", false},
    {"london_collect_reward", true},
    {"open_map", true},
    {"barcelon_select", true},
    {"unlock_shop", true},
    {"barcelona_register", true},
    {"bonus_design", false},
    {"dress_design", true},
    {"hire_model_1", true},
    {"hire_model_2", false},
    {"go_to_second_show", true},
};
static_assert(std::size(steps) == static_cast<std::size_t>(TutorialStep::GoToSecondShow));

}  // namespace

void GameDDNASingle::Report(TutorialStep step) const {
  const int id = static_cast<int>(step);
  Dispatch(DDNAType::NewTutorialStepComplete, {id, steps[id - 1].isMandatory});
}

std::string GameDDNADefineExtention::StepName(int stepID) {
  return stepID >= 1 && stepID <= static_cast<int>(std::size(steps)) ? steps[stepID - 1].name : "";
}

}  // namespace game
