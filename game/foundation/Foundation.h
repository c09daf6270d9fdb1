// What all scenes of the game share.
#pragma once

#include "game/Fwd.h"

namespace game {

void AddFoundation(World& world);

}  // namespace game
