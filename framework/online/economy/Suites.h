// The workshop's tests of the economy, to be run by hand.
#pragma once

#include "framework/kernel/Fwd.h"

namespace framework {

void AddEconomySuites(Context& main);

}  // namespace framework
