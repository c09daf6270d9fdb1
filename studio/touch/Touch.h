// What the player does with his fingers in the scene, beyond the interface.
#pragma once

namespace engine {
class World;
}

namespace studio {

void AddTouch(engine::World& world);  // component types and signals

}  // namespace studio
