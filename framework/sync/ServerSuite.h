// The workshop's tests of the game server, to be run by hand. Other subsystems have theirs: see TestSuites.h.
#pragma once

#include "framework/kernel/Fwd.h"

namespace framework {

void AddServerSuite(Context& main);

}  // namespace framework
