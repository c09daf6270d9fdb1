// Feet of a walk, from a few numbers.
#pragma once

#include "press/clips/Script.h"

namespace press {

// Sets the channels of both feet. At phase 0 the heel of the left one touches down.
void StepInGait(const Gait& gait, double phase, Channels& channels);

}  // namespace press
