#include "game/story/Story.h"

#include "engine/assets/RecordAsset.h"
#include "engine/frame/World.h"
#include "game/story/Guide.h"

namespace game {

void AddStory(World& world) {
  world.types.Add<PavoStoryDialogItemControl, PavoStoryDialogManager, StoryGuide>();
  engine::AddRecordLoader<StoryBook>(*world.assets);
  AddOpening(world);
  AddTownGuide(world);
  AddPreparationGuide(world);
}

}  // namespace game
