// Signals that the kernel sends or that belong to no other subsystem.
#pragma once

#include <string>

#include "engine/inject/Command.h"

namespace framework {

// The start.
struct StartSignal : engine::Signal<> {};  // the contexts stand: runs the start commands
struct InitDoneSignal : engine::Signal<> {};
struct StartSceneSignal : engine::Signal<const std::string&> {};
struct OnDestroySignal : engine::Signal<> {};  // each context has its own, sent as it ends

// The application.
struct GamePausedSignal : engine::Signal<> {};
struct GameResumedSignal : engine::Signal<float> {};
struct GameQuitSignal : engine::Signal<> {};
struct FocusGainedSignal : engine::Signal<> {};
struct FocusLostSignal : engine::Signal<> {};

// Scenes and panels.
struct SceneLoadedSignal : engine::Signal<const std::string&> {};
struct FirstSceneLoadedSignal : engine::Signal<const std::string&> {};
struct InnerPopUpHideHudElementsSignal : engine::Signal<bool> {};
struct RequestOpenSettingsSignal : engine::Signal<> {};  // opens the popup "GamePopups/SettingsModal"

struct UpdateItemsSignal : engine::Signal<> {};
struct FirstWinInLevelSignal : engine::Signal<int> {};  // the new highest level

}  // namespace framework
