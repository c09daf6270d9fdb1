// The player's films: the story, and one of each show whose photos she still has.
#pragma once

#include "game/Fwd.h"
#include "studio/core/MainController.h"

namespace game {

void OpenFilms(studio::PavoMainController& controller);

// After a show: a card with its picture that flies to where the films are. False when there is no new film, or a guide
// has something to say.
bool OpenFilmSaved(World& world, SceneObject& home);

void AddFilms(World& world);

}  // namespace game
