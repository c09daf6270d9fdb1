// Events and teams: what players do together on the game server.
#pragma once

#include "framework/kernel/Fwd.h"

namespace framework {

void BindLive(Context& main);
void AddLiveSuites(Context& main);

}  // namespace framework
