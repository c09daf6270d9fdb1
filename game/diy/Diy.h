// The garment designer: see README.md.
#pragma once

#include "game/Fwd.h"

namespace game {

void AddDiy(World& world);

}  // namespace game
