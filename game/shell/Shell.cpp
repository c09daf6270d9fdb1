#include "game/shell/Shell.h"

#include "engine/frame/World.h"
#include "game/shell/CoverScene.h"
#include "game/shell/Settings.h"

namespace game {

void AddShell(World& world) {
  world.types.Add<GameCoverSceneManage, LanguagePopup, SettingPopup>();
}

}  // namespace game
