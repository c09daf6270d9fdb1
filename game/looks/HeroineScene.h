// The base of scenes in which the heroine stands. She is the same in all of them, with her clothes, her face and the
// make-up of this run.
#pragma once

#include "game/foundation/SceneBase.h"
#include "game/looks/ShapingRoleData.h"

namespace game {

class HeroineSceneBase : public GameGenericSceneBase {
 public:
  Ref<SceneObject> stand;             // where she stands; none: in the middle
  bool isCreateNewCharacter = false;  // she begins anew, with the look of the first day
  FIELDS_AFTER(GameGenericSceneBase, HeroineSceneBase, stand, isCreateNewCharacter)

  PavoRoleEntity& CurRole() const { return *roleControl->CurRole; }

 protected:
  void initCharacter() override;
  void cleanCharacter() override;  // nobody sees her until the next scene has set her up

  Inject<GameGlobalData> gameGlobalData;
  Inject<ShapingRoleData> shapingRoleData;
  Inject<studio::PavoRoleControl> roleControl;
};

}  // namespace game
