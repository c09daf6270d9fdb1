// The album: every show that was played, the newest first, with its photos and the place that it took.
#pragma once

#include "game/Fwd.h"

namespace game {

void OpenCatalogue(studio::PavoMainController& controller);

void AddAlbum(World& world);

}  // namespace game
