// Before a show: its garments are designed, then models are hired and dressed.
#pragma once

#include "game/Fwd.h"

namespace game {

void AddPreparation(World& world);

}  // namespace game
