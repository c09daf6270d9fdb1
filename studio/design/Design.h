// What players designed: see README.md.
#pragma once

namespace engine {
class World;
}

namespace studio {

void AddDesign(engine::World& world);

}  // namespace studio
