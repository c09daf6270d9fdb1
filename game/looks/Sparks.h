// What comes with something new that somebody puts on.
#pragma once

#include "studio/people/Role.h"

namespace game {

// It sparkles where that is worn, with a sound. How she shows it is `item.kind->greeting`.
void PlayDressEffect(studio::PavoRoleEntity& role, const studio::PavoDressItemHolder& item);

}  // namespace game
