#include "game/looks/Looks.h"

#include "engine/frame/World.h"
#include "game/looks/ShapingRoleData.h"

namespace game {

void AddLooks(World& world) {
  world.contexts.AddBinder("game", [](engine::Context& game) { game.BindShared<HairColorConfig, ShapingRoleData>(); });
}

}  // namespace game
