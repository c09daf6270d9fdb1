#include "studio/Studio.h"

#include "engine/frame/World.h"
#include "framework/kernel/GameApplication.h"
#include "studio/core/Audio.h"
#include "studio/core/GameLogo.h"
#include "studio/core/GlobalData.h"
#include "studio/core/Localization.h"
#include "studio/core/MainController.h"
#include "studio/core/Services.h"
#include "studio/core/tools/Transforms.h"

namespace studio {
namespace {

void BindCore(Context& game) {
  game.BindShared<PavoGlobalData, PavoGlobalRecordModel, IPavoAudioData, PavoAudio, PavoLocalization, PavoFlurry>();
  engine::BindCommands<framework::PauseGameMusicSignal, PavoAudioMuteCommand>(game);
}

}  // namespace

void AddStudio(World& world) {
  world.types.Add<AutoPlayAudio>("AutoPlayAudio");
  world.types.Add<GameLogoUILocalize>("GameLogoUILocalize");
  world.types.Add<PavoMainController>("PavoMainController");
  world.types.Add<PavoTransformRotate>("PavoTransformRotate");
  world.contexts.AddBinder("game", BindCore);
}

}  // namespace studio
