// The game around the game: cover, settings, language.
#pragma once

#include "game/Fwd.h"

namespace game {

void AddShell(World& world);

}  // namespace game
