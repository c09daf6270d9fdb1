// The scenes in which the heroine is styled.
#pragma once

#include "game/Fwd.h"

namespace game {

void AddAppearance(World& world);

}  // namespace game
