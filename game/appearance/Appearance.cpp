#include "game/appearance/Appearance.h"

#include "engine/frame/World.h"
#include "game/appearance/DressupScene.h"
#include "game/appearance/ShapingNamePopup.h"
#include "game/appearance/ShapingScene.h"
#include "game/appearance/makeup/MakeupScene.h"
#include "game/appearance/makeup/Stars.h"

namespace game {

void AddAppearance(World& world) {
  world.types.Add<GameDressupSceneManage, GameGenerateStarView, GameGoldMoveView, GameMakeupFaceAndEyeSceneManage,
                  GameShapingRoleButton, GoldScoreBarView, MakeupGuideControl, ShapingNamePopup, ShapingSceneManager>();
  world.contexts.AddBinder("game", [](engine::Context& game) { game.BindShared<ShapingNameChangeSignal>(); });
}

}  // namespace game
