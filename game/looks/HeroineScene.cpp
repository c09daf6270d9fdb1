#include "game/looks/HeroineScene.h"

namespace game {

void HeroineSceneBase::initCharacter() {
  PavoRoleEntity& heroine = *shapingRoleData->GetMainRole(GameRoleID::Pavo);
  if (std::exchange(isCreateNewCharacter, false))
    shapingRoleData->SetRoleData(heroine, gameGlobalData->ResetRoleInfos(GameRoleID::Pavo));
  roleControl->CurRole = heroine;
  engine::Transform& place = heroine.GetTransform();
  place.SetPosition(stand ? stand->transform.Position() : glm::vec3(0));
  place.SetRotation(stand ? stand->transform.Rotation() : glm::quat(1, 0, 0, 0));
  heroine.Object().SetActive(true);
}

void HeroineSceneBase::cleanCharacter() {
  CurRole().Object().SetActive(false);
}

}  // namespace game
