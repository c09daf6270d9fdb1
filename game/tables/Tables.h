// The game's tables: see README.md.
#pragma once

#include "game/Fwd.h"

namespace game {

void AddTables(World& world);

}  // namespace game
