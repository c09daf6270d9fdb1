#include "studio/Studio.h"

#include "engine/frame/World.h"
#include "framework/kernel/GameApplication.h"
#include "framework/online/Wexo.h"
#include "studio/core/AdsControl.h"
#include "studio/core/Buttons.h"
#include "studio/core/GameLogo.h"
#include "studio/core/Localization.h"
#include "studio/core/MainController.h"
#include "studio/core/Popup.h"
#include "studio/core/Resources.h"
#include "studio/core/SceneSwitch.h"
#include "studio/core/Services.h"
#include "studio/core/TweenWidgets.h"
#include "studio/core/tools/Transforms.h"

namespace studio {
namespace {

void BindCore(Context& game) {
  game.BindBorrowed(game.Get<framework::GameApplication>()->Object().GetOrAdd<ResourceManager>(),
                    engine::Reach::Shared);
  game.BindShared<PavoGlobalData, PavoGlobalRecordModel, IPavoAudioData, PavoAudio, PavoLocalization,
                  PavoLanguageSetting, PavoFlurry, UpdateRvStatusSignal>();
  engine::BindCommands<framework::FirstSceneLoadedSignal, PavoSessionStartCommand>(game, engine::Order::Together,
                                                                                   engine::Times::Once);
  engine::BindCommands<framework::WexoSessionStartSignal, PavoSessionStartCommand>(game);
}

}  // namespace

void AddStudio(World& world) {
  world.types.Add<AutoPlayAudio>("AutoPlayAudio");
  world.types.Add<GameLogoUILocalize>("GameLogoUILocalize");
  world.types.Add<PavoAdsControl>("PavoAdsControl");
  world.types.Add<PavoGenericPopupBase>("PavoGenericPopupBase");
  world.types.Add<PavoLocalizeView>("PavoLocalizeView");
  world.types.Add<PavoMainController>("PavoMainController");
  world.types.Add<PavoSceneSwitchControl>("PavoSceneSwitchControl");
  world.types.Add<PavoScoundButton>("PavoScoundButton");
  world.types.Add<PavoTransformRotate>("PavoTransformRotate");
  world.types.Add<PavoTweenAlpha>("PavoTweenAlpha");
  world.types.Add<PavoTweenAnchoredPosition>("PavoTweenAnchoredPosition");
  world.types.Add<PavoTweenColor>("PavoTweenColor");
  world.types.Add<PavoTweenPosition>("PavoTweenPosition");
  world.types.Add<PavoTweenRotate>("PavoTweenRotate");
  world.types.Add<PavoTweenScale>("PavoTweenScale");
  world.types.Add<PavoTweenShowOrHide>("PavoTweenShowOrHide");
  world.types.Add<PavoUINormalButton>("PavoUINormalButton");
  world.types.Add<PavoUISelectableButton>("PavoUISelectableButton");
  world.types.Add<PavoUITweenScaleButton>("PavoUITweenScaleButton");
  world.types.Add<TweenAlpha>("TweenAlpha");
  world.types.Add<TweenPosition>("TweenPosition");
  world.types.Add<TweenScale>("TweenScale");
  world.contexts.AddBinder("game", BindCore);
}

}  // namespace studio
