// The game itself. Call AddGame after studio::AddStudio.
#pragma once

namespace engine {
class World;
}

namespace game {

void AddGame(engine::World& world);  // component types

}  // namespace game
