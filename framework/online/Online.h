// What the publisher's online services bind in the main context.
#pragma once

#include "framework/kernel/Fwd.h"

namespace framework {

void BindOnline(Context& main);

}  // namespace framework
