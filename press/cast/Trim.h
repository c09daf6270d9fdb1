// Hems, bands, collars and frills along the edges of cloth.
#pragma once

#include <functional>
#include <vector>

#include "engine/data/Json.h"
#include "press/cast/Surface.h"

namespace press::cast {

// Goes on from an edge of the cloth: `steps` lead outwards along it and off the body. Where they turn back, the inside
// of the cloth comes to light, as on a collar. Waves: how high of its way, and how many around the figure.
void Trim(Surface& cloth, const std::function<bool(vec3 rest)>& which, std::vector<vec2> steps, vec2 waves = vec2(0));

std::vector<vec2> ReadSteps(const engine::Json& list);

}  // namespace press::cast
