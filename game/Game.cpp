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
  world.types.Add<GameCoverSceneManage, GameSceneTransiotion, GameStartModule, LanguagePopup, MapSceneManager, Parallax,
                  SettingPopup, Traffic>();
}

}  // namespace game
