// The game's tables: see README.md.
#pragma once

#include "game/Fwd.h"

namespace game {

void AddTables(World& world);

// For --check-content: rows that point nowhere.
void CheckTables(World& world, std::vector<std::string>& faults);

}  // namespace game
