#include "game/diy/Stand.h"

#include "engine/draw/SolidRenderer.h"
#include "engine/frame/World.h"
#include "engine/object/Template.h"

namespace game {

using engine::SkinnedMeshRenderer;

SceneObject* DIYSceneTargetGroup::LoadTargetItemGo(const studio::DIYItemData& garment, DIYTargetItemType type) {
  if (SceneObject* loaded = GetTargetItem(type)) return loaded;
  const studio::DIYItemDressData* dress = garment.GetDressData(type);
  SceneObject* made = dress ? LoadModel(garment.CategoryName, dress->DressId, *Place(type)) : nullptr;
  if (!made) return nullptr;
  if (!dress->ExtendDressID.empty()) LoadModel(garment.CategoryName, dress->ExtendDressID, *made);
  fabrics_->SetMaterialsData(*made, materialID_, colorID_);
  return made;
}

SceneObject* DIYSceneTargetGroup::LoadModel(const std::string& category, const std::string& dressId,
                                            SceneObject& parent) const {
  const auto model = GetWorld().assets->Load<engine::Template>("role/" + category + "/diy/models/" + dressId);
  if (!model) return nullptr;
  SceneObject& made = model->Instantiate(&parent, engine::Stay::Reset);
  // Without bones of its own it would look for some in the whole scene, and hang on any figure there.
  for (auto* cloth : made.FindAll<SkinnedMeshRenderer>()) cloth->SetBones({});
  return &made;
}

SceneObject* DIYSceneTargetGroup::GetTargetItem(DIYTargetItemType type) const {
  const auto& loaded = Place(type)->Children();
  return loaded.empty() ? nullptr : loaded.front().get();
}

void DIYSceneTargetGroup::UnloadTargetItem(DIYTargetItemType type) {
  if (SceneObject* loaded = GetTargetItem(type)) loaded->Destroy();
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
  TurnTo(std::remainder(GetTransform().LocalEuler().y, 360.f), 0, seconds);
}

void DIYSceneTargetGroup::TurnHalf() {
  if (GetWorld().tweens.IsRunning(Object())) return;
  const float turned = std::round(GetTransform().LocalEuler().y);
  TurnTo(turned, (std::floor(turned / 180) + 1) * 180, 0.5f);
}

void DIYSceneTargetGroup::TurnTo(float from, float to, float seconds) {
  GetWorld().tweens.Cancel(Object());
  GetWorld()
      .tweens
      .Change<float>(Object(), from, to, seconds, [this](float angle) { GetTransform().SetLocalEuler({0, angle, 0}); })
      .Easing(engine::Ease::SineInOut);
}

}  // namespace game
