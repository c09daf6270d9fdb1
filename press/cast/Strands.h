// The texture of all hair.
#pragma once

#include "press/cast/Picture.h"

namespace press::cast {

// Streaks along the strand, brown, since hair colours are made by turning the hue.
Picture PaintStrands(int width, int height);

}  // namespace press::cast
