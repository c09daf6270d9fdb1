#include "game/map/Map.h"

#include "engine/frame/World.h"
#include "game/map/Cheats.h"
#include "game/map/Decorations.h"
#include "game/map/MapScene.h"
#include "game/map/RateUs.h"

namespace game {

void AddMap(World& world) {
  world.types.Add<FashionShowRunningItem, MapSceneManager, StreetCloseUp>();
  AddCheats(world);
  AddDecorations(world);
  AddHouses(world);
  AddLogo(world);
  AddRateUs(world);
  AddShowPicker(world);
}

}  // namespace game
