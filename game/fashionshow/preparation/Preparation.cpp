#include "game/fashionshow/preparation/Preparation.h"

#include "engine/frame/World.h"
#include "game/fashionshow/preparation/DesignScene.h"

namespace game {

void AddPreparation(World& world) {
  world.types.Add<DIYObjectLocation, FashionShowPrepartionSceneManager, FashionTrendyUI, GotoDIYButton>();
}

}  // namespace game
