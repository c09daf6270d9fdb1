// How popups, notices and masks come and go: on real time, so that a game that is paused can still be asked something.
// Each movement starts from where the last one was when it was interrupted.
#pragma once

#include <functional>

#include "framework/kernel/Fwd.h"

namespace framework {

void PopIn(SceneObject& popup, std::function<void()> there = {});  // swells into place
void PopOut(SceneObject& popup, std::function<void()> gone = {});  // takes no press meanwhile

// Room for another one that opens above it: smaller, pale, and the pointer goes through.
void StepBack(SceneObject& popup);
void StepForward(SceneObject& popup, std::function<void()> there = {});

void FadeIn(SceneObject& object);                                    // switches it on
void FadeOut(SceneObject& object, std::function<void()> gone = {});  // lets the pointer through, switches it off

}  // namespace framework
