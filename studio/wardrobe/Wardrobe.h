#pragma once

namespace engine {
class World;
}

namespace studio {

void AddWardrobe(engine::World& world);  // what this folder binds

}  // namespace studio
