// What the player owns and has achieved: see README.md.
#pragma once

#include "game/Fwd.h"

namespace game {

void AddPlayer(World& world);

}  // namespace game
