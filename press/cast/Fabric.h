// How cloth takes the light: a few numbers and one small tile for each fabric.
#pragma once

#include "press/cast/Picture.h"

namespace press::cast {

// One repeat of a weave: tilt to both sides, shade, gloss. Throws std::runtime_error for a weave that nobody knows.
Picture PaintWeave(const std::string& weave);

}  // namespace press::cast
