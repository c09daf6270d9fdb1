// Which shows there are and how they count: see README.md.
#pragma once

namespace engine {
class World;
}

namespace game {

void AddShows(engine::World& world);

}  // namespace game
