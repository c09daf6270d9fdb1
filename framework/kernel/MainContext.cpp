#include "framework/kernel/MainContext.h"

#include "engine/device/Device.h"
#include "engine/device/Random.h"
#include "engine/device/Web.h"
#include "engine/frame/World.h"
#include "framework/kernel/Contexts.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/Resources.h"
#include "framework/kernel/Settings.h"
#include "framework/kernel/Signals.h"

namespace framework {
namespace {

using engine::BindCommands;
using engine::Reach;

template <class... Shared>
void BindShared(Context& context) {
  (context.Bind<Shared>(Reach::Shared), ...);
}

void BindMachine(Context& main, const engine::Machine& machine) {
  main.BindValue(machine.device, Reach::Shared);
  main.BindValue(machine.preferences, Reach::Shared);
  main.BindValue(machine.web, Reach::Shared);
  main.BindValue(machine.wallClock, Reach::Shared);
  main.BindValue(machine.random, Reach::Shared);
}

}  // namespace

void BindKernel(Context& main) {
  GameApplication& kernel = *main.Get<GameApplication>();
  BindMachine(main, kernel.GetWorld().machine);
  kernel.Services().BindAll(main);
  main.BindBorrowed(kernel.Object().GetOrAdd<RoutineRunner>(), Reach::Shared);
  BindShared<QVPreferences, ConfigurationService>(main);
  BindShared<StartSceneSignal, SceneLoadedSignal, FirstSceneLoadedSignal, GamePausedSignal, GameResumedSignal,
             GameQuitSignal, FocusLostSignal, FocusGainedSignal, RequestOpenSettingsSignal,
             InnerPopUpHideHudElementsSignal, UpdateItemsSignal, FirstWinInLevelSignal>(main);
}

}  // namespace framework
