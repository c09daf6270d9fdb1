// How cloth takes the light: a few numbers and one small tile for each fabric.
#pragma once

#include "engine/data/Json.h"
#include "press/cast/Picture.h"

namespace press::cast {

// One repeat of a weave: tilt to both sides, shade, gloss. Throws std::runtime_error for a weave that nobody knows.
Picture PaintWeave(const std::string& weave);

// A material for the shader of clothes, from a row of content/cast/fabrics.json.
engine::Json FabricMaterial(const engine::Json& fabric);

}  // namespace press::cast
