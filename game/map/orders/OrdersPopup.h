// Orders that wait, are sewn and are paid for: see README.md.
#pragma once

#include "game/Fwd.h"

namespace game {

void OpenOrders(studio::PavoMainController& controller);
void AddOrders(World& world);

}  // namespace game
