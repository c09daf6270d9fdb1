// The show itself, from the first model to the coins: see README.md.
#pragma once

#include "game/Fwd.h"

namespace game {

void AddRunway(World& world);

}  // namespace game
