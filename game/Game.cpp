#include "game/Game.h"

#include "engine/frame/World.h"
#include "game/StartModule.h"
#include "game/foundation/Foundation.h"
#include "game/map/Map.h"
#include "game/shell/Shell.h"

namespace game {

void AddGame(World& world) {
  world.types.Add<GameStartModule>();
  AddFoundation(world);
  AddShell(world);
  AddMap(world);
}

}  // namespace game
