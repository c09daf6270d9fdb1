// Small popups on the way through a show. Each opens with one line.
#pragma once

#include <functional>

#include "game/Fwd.h"

namespace game {

// The new level, and what can be sewn in the house that it opens.
void OpenLevelUp(studio::PavoMainController& controller);

// A design would take the place of one that is there already. Whoever wants that goes on with replace.
void OpenLostDesign(studio::PavoMainController& controller, std::function<void()> replace);

void AddShowPopups(World& world);

}  // namespace game
