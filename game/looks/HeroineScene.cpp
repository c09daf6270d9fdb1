#include "game/looks/HeroineScene.h"

namespace game {

void HeroineSceneBase::initCharacter() {
  PavoRoleEntity* found = shapingRoleData->GetMainRole(GameRoleID::Pavo);
  if (!found) throw std::runtime_error("there is nobody to stand in this scene");  // the switch then leads back
  PavoRoleEntity& heroine = *found;
  if (std::exchange(isCreateNewCharacter, false)) {
    shapingRoleData->SetRoleData(heroine, gameGlobalData->ResetRoleInfos(GameRoleID::Pavo));
    ShapingRoleData::ResetHeadTexture(heroine);
  }
  roleControl->CurRole = heroine;
  engine::Transform& place = heroine.GetTransform();
  place.SetPosition(stand ? stand->transform.Position() : glm::vec3(0));
  place.SetRotation(stand ? stand->transform.Rotation() : glm::quat(1, 0, 0, 0));
  heroine.Object().SetActive(true);
}

void HeroineSceneBase::cleanCharacter() {
  if (roleControl->CurRole) CurRole().Object().SetActive(false);
}

}  // namespace game
