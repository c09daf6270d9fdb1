// Which shows there are and how they count: see README.md.
#pragma once

#include "game/Fwd.h"

namespace game {

void AddShows(World& world);

}  // namespace game
