// Pictures of people who are not on the screen, such as the models for hire: head and shoulders, with nothing behind.
//
//   cell.ShowIcon([this, &model] { return portraits->Grab(model); });   // lists ask for a few in each frame
//   face->sprite = portraits->GrabHeroine();                            // as she looks and is dressed now
#pragma once

#include "engine/draw/Sprite.h"
#include "game/looks/ShapingRoleData.h"

namespace game {

class ChallengCharacterImageGraber {
 public:
  // She is made, dressed and filmed within the call, which takes some milliseconds; the same picture again takes none.
  // With an expression, a shape of her face such as "smile". Null when there is nobody like that.
  std::shared_ptr<engine::Sprite> Grab(const CharacterModelsData& who, std::string_view expression = {});
  std::shared_ptr<engine::Sprite> GrabHeroine(std::string_view expression = {});

 private:
  std::shared_ptr<engine::Sprite> Film(const CharacterModelsData& who, std::string_view expression);
  PavoRoleEntity* Sitter(const std::vector<std::string>& wears);

  Inject<GameGlobalData> globalData_;
  Inject<studio::PavoRoleControl> roles_;
  Inject<ShapingRoleData> looks_;
  std::map<std::string, std::shared_ptr<engine::Sprite>> taken_;  // by all that can be seen in them
  Ref<PavoRoleEntity> sitter_;  // stays until the scene ends, for another look or expression in the same clothes
  std::vector<std::string> wears_;
};

}  // namespace game
