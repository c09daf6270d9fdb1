// The story of the first hour: see README.md.
#pragma once

#include "game/Fwd.h"

namespace game {

void AddStory(World& world);

// The scenes that take part.
void AddOpening(World& world);
void AddTownGuide(World& world);
void AddPreparationGuide(World& world);

}  // namespace game
