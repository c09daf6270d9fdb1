// What the folder brings into the injected world.
#pragma once

#include "framework/kernel/Fwd.h"

namespace framework {

void BindSync(Context& main);

}  // namespace framework
