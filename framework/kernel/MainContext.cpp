#include "framework/kernel/MainContext.h"

#include "engine/device/Device.h"
#include "engine/device/Random.h"
#include "engine/device/Web.h"
#include "engine/frame/World.h"
#include "framework/kernel/AppInfo.h"
#include "framework/kernel/Contexts.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/Resources.h"
#include "framework/kernel/ServiceBindings.h"
#include "framework/kernel/StartCommands.h"
#include "framework/online/Wexo.h"
#include "framework/util/ObjectPool.h"
#include "framework/util/TestSuites.h"

namespace framework {
namespace {

using engine::BindCommands;
using engine::Order;
using engine::Reach;
using engine::Times;

void BindMachine(Context& main, const engine::Machine& machine) {
  main.BindValue(machine.device, Reach::Shared);
  main.BindValue(machine.preferences, Reach::Shared);
  main.BindValue(machine.web, Reach::Shared);
  main.BindValue(machine.wallClock, Reach::Shared);
  main.BindValue(machine.random, Reach::Shared);
}

void BindStart(Context& main) {
  main.BindShared<InitDoneSignal, FENROConfigModel, ServiceProviders, ISyncService>();
  main.Get<ServiceProviders>()->Add<IAppInfo, AppInfoService>();
  BindCommands<StartSignal, LoadBindingsCommand, SetupWexoCommand, InitCommand, StartCommand>(main, Order::Sequence,
                                                                                              Times::Once);
  BindCommands<InitDoneSignal, InitDoneCommand>(main);
}

void BindSignals(Context& main) {
  main.BindShared<StartSceneSignal, SceneLoadedSignal, FirstSceneLoadedSignal, GamePausedSignal, GameResumedSignal,
                  GameQuitSignal, FocusLostSignal, FocusGainedSignal, RequestOpenSettingsSignal,
                  InnerPopUpHideHudElementsSignal, UpdateItemsSignal, FirstWinInLevelSignal>();
  BindCommands<StartSceneSignal, StartSceneCommand>(main);
  BindCommands<RequestOpenSettingsSignal, OpenSettingCommand>(main);
  BindCommands<FirstSceneLoadedSignal, FirstSceneLoadedCommand>(main, Order::Together, Times::Once);
}

}  // namespace

void BindKernel(Context& main) {
  GameApplication& kernel = *main.Get<GameApplication>();
  BindMachine(main, kernel.GetWorld().machine);
  BindStart(main);
  BindSignals(main);
  kernel.Services().BindAll(main);
  main.BindBorrowed(kernel.Object().GetOrAdd<RoutineRunner>(), Reach::Shared);
  main.BindBorrowed(kernel.Object().GetOrAdd<ObjectPool>(), Reach::Shared);
  main.BindShared<QVPreferences, ConfigurationService, GameStateModel, TestSuites>();
}

}  // namespace framework
