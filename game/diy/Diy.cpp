#include "game/diy/Diy.h"

#include "engine/frame/World.h"
#include "game/diy/CutStep.h"
#include "game/diy/FabricStep.h"
#include "game/diy/SceneManager.h"
#include "game/diy/StyleStep.h"
#include "game/diy/board/ColouringBook.h"
#include "game/diy/board/DrawingBoard.h"
#include "game/diy/garment/PaintStep.h"
#include "game/diy/garment/PatternSteps.h"
#include "game/diy/photos/Album.h"
#include "game/diy/photos/Camera.h"

namespace game {

void AddDiy(World& world) {
  world.types.Add<CutsceneControl, DIYCameraControl, DIYCutUIScissor, DIYGuide, DIYSceneManager, DIYSceneTargetGroup,
                  DIYStepCut, DIYStepDecoration, DIYStepElementUIEditBox, DIYStepFarbic, DIYStepPaint, DIYStepPattern,
                  DIYStepPatternCustom, DIYStepSticker, DIYStepStyle>();
  AddDrawingBoard(world);
  AddColouringBook(world);
  AddPhotoAlbum(world);
  AddCamera(world);
  AddRequests(world);
  world.contexts.AddBinder("game", [](engine::Context& game) {
    game.BindShared<DIYDressToCameraPointConfig, DIYPatternTextureGenerateSignal>();
  });
}

}  // namespace game
