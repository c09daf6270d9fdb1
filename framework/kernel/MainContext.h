// What the kernel itself binds in the main context.
#pragma once

#include "framework/kernel/Fwd.h"

namespace framework {

void BindKernel(Context& main);

}  // namespace framework
