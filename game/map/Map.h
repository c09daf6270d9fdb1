// The street, and all that is reached from it without leaving.
#pragma once

#include "game/Fwd.h"

namespace game {

void AddMap(World& world);

}  // namespace game
