// Asks the player whether she likes the game.
#pragma once

#include "game/Fwd.h"

namespace game {

void OpenRateUs(studio::PavoMainController& controller);

void AddRateUs(World& world);

}  // namespace game
