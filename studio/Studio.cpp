#include "studio/Studio.h"

#include "engine/frame/World.h"
#include "framework/kernel/GameApplication.h"
#include "framework/online/Wexo.h"
#include "studio/core/AdsControl.h"
#include "studio/core/Buttons.h"
#include "studio/core/DebugSettings.h"
#include "studio/core/DeviceAuthorization.h"
#include "studio/core/GameLogo.h"
#include "studio/core/Localization.h"
#include "studio/core/MainController.h"
#include "studio/core/PluginManager.h"
#include "studio/core/Popup.h"
#include "studio/core/Resources.h"
#include "studio/core/SaveImage.h"
#include "studio/core/SceneSwitch.h"
#include "studio/core/Services.h"
#include "studio/core/TweenWidgets.h"
#include "studio/design/Design.h"
#include "studio/people/People.h"
#include "studio/tools/Tools.h"
#include "studio/touch/Touch.h"
#include "studio/ui/Ui.h"
#include "studio/wardrobe/Wardrobe.h"

namespace studio {
namespace {

void BindCore(Context& game) {
  game.BindBorrowed(game.Get<framework::GameApplication>()->Object().GetOrAdd<ResourceManager>(),
                    engine::Reach::Shared);
  game.BindShared<PavoDebugSettingsData, PavoGlobalData, PavoGlobalRecordModel, IPavoAudioData, PavoAudio,
                  PavoLocalization, PavoLanguageSetting, PavoFlurry, UpdateRvStatusSignal,
                  RequestGeneralLocalNotificationSignal>();
  const engine::Machine& machine = game.Get<framework::GameApplication>()->GetWorld().machine;
  game.BindValue(std::make_shared<AndroidAuthorizationBinding>(machine), engine::Reach::Shared);
  engine::BindCommands<framework::FirstSceneLoadedSignal, PavoSessionStartCommand>(game, engine::Order::Together,
                                                                                   engine::Times::Once);
  engine::BindCommands<framework::WexoSessionStartSignal, PavoSessionStartCommand>(game);
  engine::BindCommands<SaveImageSignal, SaveImageCommand>(game);
}

}  // namespace

void AddStudio(World& world) {
  world.types.Add<AutoPlayAudio, GameLogoUILocalize, PavoAdsControl, PavoGenericPopupBase, PavoLocalizeView,
                  PavoMainController, PavoMoreAppButton, PavoPluginManager, PavoSceneSwitchControl, PavoScoundButton,
                  PavoTweenAlpha, PavoTweenAnchoredPosition, PavoTweenColor, PavoTweenPosition, PavoTweenRotate,
                  PavoTweenScale, PavoTweenShowOrHide, PavoUINormalButton, PavoUISelectableButton,
                  PavoUITweenScaleButton, TweenAlpha, TweenPosition, TweenScale>();
  world.contexts.AddBinder("game", BindCore);
  AddTools(world);
  AddTouch(world);
  AddUi(world);
  AddWardrobe(world);
  AddPeople(world);
  AddDesign(world);
}

}  // namespace studio
