// What all parts of the game stand on: see README.md.
#pragma once

namespace engine {
class World;
}

namespace game {

void AddFoundation(engine::World& world);

}  // namespace game
