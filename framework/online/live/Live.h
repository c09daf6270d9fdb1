// Events, teams and matches: what players do together.
#pragma once

#include "framework/kernel/Fwd.h"

namespace framework {

void AddLiveTypes(ComponentTypes& types);
void BindLive(Context& main);
void AddLiveSuites(Context& main);

}  // namespace framework
