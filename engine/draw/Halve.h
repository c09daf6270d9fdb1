#pragma once

#include "engine/draw/Image.h"

namespace engine {

Image Halved(const Image& picture);  // the mean of each four pixels; at least one pixel stays

}  // namespace engine
