// The game's tables: see README.md.
#pragma once

namespace engine {
class World;
}

namespace game {

void AddTables(engine::World& world);

}  // namespace game
