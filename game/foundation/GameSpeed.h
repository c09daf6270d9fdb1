// How fast all scenes of the game run: 1, unless a developer is in a hurry.
#pragma once

namespace game {

struct GameSpeed {
  float scale = 1;
};

}  // namespace game
