#include "game/foundation/Foundation.h"

#include "engine/frame/World.h"
#include "game/foundation/GameSpeed.h"
#include "game/foundation/GlobalData.h"
#include "game/foundation/HandTips.h"
#include "game/foundation/Scenery.h"
#include "game/foundation/Signals.h"
#include "game/foundation/Transition.h"

namespace game {

void AddFoundation(World& world) {
  world.types.Add<GameHandTipManage, GameSceneTransiotion, Parallax, PavoHandTipView>();
  world.contexts.AddBinder("game", [](engine::Context& game) {
    game.BindShared<GameDDNASingle, GameSpeed, GameRecordStateModel, GameRoleStateModel, GameSceneItemStateModel,
                    SetTopActiveSignal, SetTopEnableSignal, GameHandTipShowSignal, GameHandTipHideSignal,
                    GameHandTipFinishSignal>();
    game.Bind<studio::PavoGlobalData, GameGlobalData>(engine::Reach::Shared).As<GameGlobalData>();
  });
}

}  // namespace game
