// What the publisher's online services bring into the game.
#pragma once

#include "framework/kernel/Fwd.h"

namespace framework {

void AddOnlineTypes(World& world);
void BindOnline(Context& main);

}  // namespace framework
