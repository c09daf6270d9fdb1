// How popups, notices and masks come and go: on real time, so that a game that is paused can still be asked something.
// Each movement starts from where the last one was when it was interrupted.
#pragma once

#include <functional>

#include "framework/kernel/Fwd.h"

namespace framework {

void PopIn(SceneObject& popup);                                    // swells into place
void PopOut(SceneObject& popup, std::function<void()> gone = {});  // takes no press meanwhile

void FadeIn(SceneObject& object);   // switches it on
void FadeOut(SceneObject& object);  // lets the pointer through, and switches it off at the end

}  // namespace framework
