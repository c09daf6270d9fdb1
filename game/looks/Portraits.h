// Pictures of people who are not on the screen, such as the models for hire: head and shoulders, with nothing behind.
//
//   cell.ShowIcon([this, &model] { return portraits->Grab(model); });   // lists ask for a few in each frame
#pragma once

#include "engine/draw/Sprite.h"
#include "game/looks/ShapingRoleData.h"

namespace game {

class ChallengCharacterImageGraber {
 public:
  // She is made, dressed and filmed within the call, which takes ten to twenty milliseconds. Null when there is nobody like that.
  std::shared_ptr<engine::Sprite> Grab(const CharacterModelsData& who, int pixels = 192);

 private:
  Inject<studio::PavoRoleControl> roles_;
  Inject<ShapingRoleData> looks_;
};

}  // namespace game
