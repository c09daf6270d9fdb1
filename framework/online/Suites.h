// The workshop's tests of the publisher's services, to be run by hand.
#pragma once

#include "framework/kernel/Fwd.h"

namespace framework {

void AddOnlineSuites(Context& main);

}  // namespace framework
