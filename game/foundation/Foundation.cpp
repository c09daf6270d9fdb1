#include "game/foundation/Foundation.h"

#include "engine/frame/World.h"
#include "game/foundation/Scenery.h"
#include "game/foundation/Transition.h"

namespace game {

void AddFoundation(World& world) {
  world.types.Add<FitWidth, GameSceneTransiotion, Parallax, Traffic>();
}

}  // namespace game
