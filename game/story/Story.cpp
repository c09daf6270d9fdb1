#include "game/story/Story.h"

#include "engine/assets/RecordAsset.h"
#include "engine/frame/World.h"
#include "framework/util/TestSuites.h"
#include "game/story/Guide.h"

namespace game {

// In the workshop: whatever anybody says, wherever the developer is and in any language.
class StoryTestSuite : public framework::TestSuite {
 public:
  void PostConstruct() {
    using Result = framework::TestCaseResultCode;
    AddTest("Close all", [this](const framework::TestDone& done) {
      closeAll_->Dispatch();
      done({Result::Success, "They have gone"});
    });
    World& world = kernel_->GetWorld();
    for (const char* book : {"story/Opening", "story/Guide"})
      for (const StoryPart& part : world.assets->Load<StoryBook>(book)->parts)
        if (!part.lines.empty())
          AddTest(part.name, [&world, part](const framework::TestDone& done) {
            TellStory(world, part);
            done({Result::Inconclusive, "Read it"});
          });
  }

 private:
  Inject<framework::GameApplication> kernel_;
  Inject<PavoCloseAllStoryDialog> closeAll_;
};

void AddStory(World& world) {
  world.types.Add<PavoStoryDialogItemControl, PavoStoryDialogManager, StoryFigure, StoryGuide>();
  engine::AddRecordLoader<StoryBook>(*world.assets);
  AddOpening(world);
  AddTownGuide(world);
  AddPreparationGuide(world);
  world.contexts.AddBinder("game", [](engine::Context& game) {
    game.BindShared<PavoCloseAllStoryDialog>();
    game.Get<framework::TestSuites>()->Add<StoryTestSuite>("Story");
  });
}

}  // namespace game
