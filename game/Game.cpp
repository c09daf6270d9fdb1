#include "game/Game.h"

#include "engine/frame/World.h"
#include "game/foundation/CoverScene.h"
#include "game/foundation/MapScene.h"
#include "game/foundation/Scenery.h"
#include "game/foundation/Settings.h"
#include "game/foundation/StartModule.h"
#include "game/foundation/Transition.h"

namespace game {

void AddGame(World& world) {
  world.types.Add<FitWidth>("FitWidth");
  world.types.Add<GameCoverSceneManage>("GameCoverSceneManage");
  world.types.Add<GameSceneTransiotion>("GameSceneTransiotion");
  world.types.Add<GameStartModule>("GameStartModule");
  world.types.Add<LanguagePopup>("LanguagePopup");
  world.types.Add<MapSceneManager>("MapSceneManager");
  world.types.Add<Parallax>("Parallax");
  world.types.Add<SettingPopup>("SettingPopup");
  world.types.Add<Traffic>("Traffic");
}

}  // namespace game
