#include "game/fashionshow/shows/Shows.h"

#include "engine/frame/World.h"
#include "game/fashionshow/shows/ShowList.h"
#include "game/fashionshow/shows/ShowPopups.h"
#include "game/fashionshow/shows/ShowScore.h"

namespace game {

void AddShows(World& world) {
  AddShowPopups(world);
  world.contexts.AddBinder("game", [](engine::Context& game) {
    game.BindShared<FashionShowCompleteSignal, CharacterModelsManager, FashionShowDataFactory, FashionShowDataManager,
                    ShowScore>();
  });
}

}  // namespace game
