// The garment designer: see README.md.
#pragma once

#include "game/Fwd.h"

namespace game {

// Enters the designer for a garment of the catalogue. From there the way leads back to whom the design is for.
enum class DesignFor { Street, Show };
void OpenDesigner(World& world, const std::string& garment, DesignFor purpose);

void AddDiy(World& world);

}  // namespace game
