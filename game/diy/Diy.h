// The garment designer: see README.md.
#pragma once

namespace engine {
class World;
}

namespace game {

void AddDiy(engine::World& world);

}  // namespace game
