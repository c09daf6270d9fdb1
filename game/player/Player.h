// What the player owns and has achieved: see README.md.
#pragma once

namespace engine {
class World;
}

namespace game {

void AddPlayer(engine::World& world);

}  // namespace game
