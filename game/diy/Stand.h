// The dress form with the garment that is being designed, uncut or finished. It can be turned.
#pragma once

#include "game/Fwd.h"
#include "studio/design/DesignConfig.h"
#include "studio/design/Fabrics.h"

namespace game {

using studio::DIYTargetItemType;

class DIYSceneTargetGroup : public framework::GameView {
 public:
  Ref<SceneObject> rough, final;  // where the two garments hang
  FIELDS(DIYSceneTargetGroup, rough, final)

  // Null when the garment has no such model, or none that is there.
  SceneObject* LoadTargetItemGo(const studio::DIYItemData& garment, DIYTargetItemType type);
  SceneObject* GetTargetItem(DIYTargetItemType type) const;
  void UnloadTargetItem(DIYTargetItemType type);
  void ActivateTargetLocation(DIYTargetItemType type);  // this one shows, the other does not

  void SetCloth(int materialID, int colorID);  // of both; what is on them stays
  void Turn(float degrees) { GetTransform().Turn(degrees, {0, 1, 0}); }
  void TurnToFront(float seconds);  // the shorter way round
  void TurnHalf();                  // to the back, and from there to the front

 private:
  SceneObject* LoadModel(const std::string& category, const std::string& dressId, SceneObject& parent) const;
  void TurnTo(float from, float to, float seconds);
  const Ref<SceneObject>& Place(DIYTargetItemType type) const {
    return type == DIYTargetItemType::Rough ? rough : final;
  }

  Inject<studio::DIYFrabicConfig> fabrics_;
  int materialID_ = studio::DIYFrabicConfig::cotton, colorID_ = 1;
};

}  // namespace game
