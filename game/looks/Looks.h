// How people look, and the scenes in which they stand.
#pragma once

#include "game/Fwd.h"

namespace game {

void AddLooks(World& world);

}  // namespace game
