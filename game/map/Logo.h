// The logo and the name of the player's label. They hang over the door of her studio.
#pragma once

#include "game/foundation/GameRecord.h"

namespace game {

// They were confirmed and are saved; this is the name.
struct LogoDesignDoneClickSignal : engine::Signal<const std::string&> {};

// The label has one name, over the door, in the settings and beside the logo. In older records it has two: then the one
// over the door.
std::string LabelName(const GameRecordStateModel& record);
void SetLabelName(GameRecordStateModel& record, const std::string& name);

void OpenLogoDesign(studio::PavoMainController& controller);

void AddLogo(World& world);

}  // namespace game
