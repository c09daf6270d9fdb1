// What all parts of the game tell each other.
#pragma once

#include "engine/inject/Command.h"
#include "game/Fwd.h"

namespace game {

// For those who watch how the game is played; what the values mean depends on the event.
enum class DDNAType { tutorialStepCompleted = 1, levelup, showCompleted, NewTutorialStepComplete };
struct GameDDNASingle : engine::Signal<DDNAType, const std::vector<engine::Json>&> {};

// To the bars with coins and level: whether they lie above popups, and whether they are seen at all.
struct SetTopActiveSignal : engine::Signal<bool> {};
struct SetTopEnableSignal : engine::Signal<bool> {};

}  // namespace game
