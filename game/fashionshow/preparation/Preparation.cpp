#include "game/fashionshow/preparation/Preparation.h"

#include "engine/frame/World.h"
#include "game/fashionshow/preparation/DesignScene.h"
#include "game/fashionshow/preparation/DressUpScene.h"

namespace game {

void AddPreparation(World& world) {
  world.types.Add<DIYObjectLocation, FashionShowDressUpSceneManager, FashionShowDressUpUI, FashionShowModelItem,
                  FashionShowPrepartionSceneManager, FashionTrendyUI, GotoDIYButton>();
}

}  // namespace game
