// What screens are made of, beyond the engine's own controls.
#pragma once

namespace engine {
class World;
}

namespace studio {

void AddUi(engine::World& world);  // component types

}  // namespace studio
