#include "game/diy/Stand.h"

#include "engine/draw/SolidRenderer.h"
#include "engine/frame/World.h"
#include "engine/object/Template.h"

namespace game {

using engine::SkinnedMeshRenderer;

SceneObject* DIYSceneTargetGroup::LoadTargetItemGo(const studio::DIYItemData& garment, DIYTargetItemType type) {
  if (SceneObject* loaded = GetTargetItem(type)) return loaded;
  const studio::DIYItemDressData* dress = garment.GetDressData(type);
  if (!dress) return nullptr;
  const auto model =
      GetWorld().assets->Load<engine::Template>("role/" + garment.CategoryName + "/diy/models/" + dress->DressId);
  if (!model) return nullptr;
  SceneObject& made = model->Instantiate(Place(type).Get(), engine::Stay::Reset);
  // Without bones of its own it would look for some in the whole scene, and hang on any figure there.
  for (auto* cloth : made.FindAll<SkinnedMeshRenderer>()) cloth->SetBones({});
  fabrics_->SetMaterialsData(made, materialID_, colorID_);
  return &made;
}

SceneObject* DIYSceneTargetGroup::GetTargetItem(DIYTargetItemType type) const {
  const auto& loaded = Place(type)->Children();
  return loaded.empty() ? nullptr : loaded.front().get();
}

void DIYSceneTargetGroup::ActivateTargetLocation(DIYTargetItemType type) {
  rough->SetActive(type == DIYTargetItemType::Rough);
  final->SetActive(type == DIYTargetItemType::Final);
}

void DIYSceneTargetGroup::SetCloth(int materialID, int colorID) {
  materialID_ = materialID;
  colorID_ = colorID;
  fabrics_->SetMaterialsData(Object(), materialID, colorID);
}

void DIYSceneTargetGroup::TurnToFront(float seconds) {
  const float turned = std::remainder(GetTransform().LocalEuler().y, 360.f);
  GetWorld().tweens.Cancel(Object());
  GetWorld()
      .tweens
      .Change<float>(Object(), turned, 0, seconds,
                     [this](float angle) {
                       GetTransform().SetLocalEuler({0, angle, 0});
                     })
      .Easing(engine::Ease::SineInOut);
}

}  // namespace game
