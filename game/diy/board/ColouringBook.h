// Pictures to colour in, tapped area by area or painted freely. What was coloured lasts as long as the game runs.
#pragma once

#include "game/Fwd.h"
#include "studio/core/MainController.h"

namespace game {

void OpenColouringBook(studio::PavoMainController& controller);

void AddColouringBook(World& world);

}  // namespace game
