// The developers' own scenes. ./play --scene Showroom opens the first: one of everything that screens are made of.
#pragma once

namespace engine {
class World;
}

namespace app {

void AddShowroom(engine::World& world);

}  // namespace app
