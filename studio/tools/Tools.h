// Small helpers that scenes and widgets share.
#pragma once

namespace engine {
class World;
}

namespace studio {

void AddTools(engine::World& world);  // component types

}  // namespace studio
