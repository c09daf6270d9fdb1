/*
 * Adds a binder under the name "game" that binds the asset control and the dress state as shared.
 */
#include "studio/wardrobe/Wardrobe.h"

#include "engine/frame/World.h"
#include "studio/wardrobe/Catalogue.h"
#include "studio/wardrobe/DressState.h"

namespace studio {

void AddWardrobe(World& world) {
  world.contexts.AddBinder("game", [](Context& game) { game.BindShared<PavoAssetControl, PavoDressStateModel>(); });
}

}  // namespace studio
