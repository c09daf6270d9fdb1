#include "game/map/Map.h"

#include "engine/frame/World.h"
#include "game/map/MapScene.h"

namespace game {

void AddMap(World& world) {
  world.types.Add<FashionShowRunningItem, MapSceneManager>();
  AddHouses(world);
  AddLogo(world);
  AddShowPicker(world);
}

}  // namespace game
