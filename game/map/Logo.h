// The logo and the name of the player's label. They hang over the door of her studio.
#pragma once

#include "game/foundation/GameRecord.h"

namespace game {

// They were confirmed and are saved; this is the name.
struct LogoDesignDoneClickSignal : engine::Signal<const std::string&> {};

void OpenLogoDesign(studio::PavoMainController& controller);

void AddLogo(World& world);

}  // namespace game
