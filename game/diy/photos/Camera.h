// The player takes a photo of herself, or of what she holds up, and it becomes a pattern. The camera is only on while
// she sees its picture.
#pragma once

#include "game/Fwd.h"

namespace game {

bool HasCamera(const World& world);
// Asks whether it may. The photo flies to its place and goes out by DIYPatternTextureGenerateSignal.
void OpenCamera(World& world, Ref<SceneObject> photoTag);

void AddCamera(World& world);

}  // namespace game
