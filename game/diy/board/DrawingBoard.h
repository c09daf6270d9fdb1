// Where a player draws a pattern of her own. It repeats in all directions while she draws; what she confirms goes out
// by DIYPatternTextureGenerateSignal.
#pragma once

#include "game/Fwd.h"
#include "studio/core/MainController.h"

namespace game {

void OpenDrawingBoard(studio::PavoMainController& controller);

void AddDrawingBoard(World& world);

}  // namespace game
