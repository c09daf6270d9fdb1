#include "studio/tools/Transforms.h"

namespace studio {

// Relies on Destroy taking the child out of the list at once; otherwise the loop would not end.
void RemoveAllChildren(SceneObject& target) {
  while (!target.Children().empty()) target.Children().back()->Destroy();
}

void SetChildLayer(SceneObject& target, int layer) {
  for (const auto& child : target.Children()) child->SetLayerOfAll(layer);
}

PavoTransformInfo PavoTransformInfo::Of(const Transform& transform, bool isLocal) {
  if (isLocal) return {transform.LocalPosition(), transform.LocalEuler(), transform.LocalScale(), true};
  return {transform.Position(), transform.Euler(), transform.Scale(), false};
}

void PavoTransformInfo::ApplyToTransform(Transform& transform) const {
  if (IsLocal) {
    transform.SetLocalPosition(Position);
    transform.SetLocalEuler(EulerAngles);
    transform.SetLocalScale(Scale);
  } else {
    transform.SetPosition(Position);
    transform.SetEuler(EulerAngles);
    // Local over world scale takes out the parent's share. Under a parent of 2, a local 3 is 6 in
    // the world; to reach 4, this sets 4 * 3 / 6 = 2.
    transform.SetLocalScale(Scale * transform.LocalScale() / transform.Scale());
  }
}

void PavoTransformRotate::OnUpdate(float seconds) {
  if (axis == AroundAxis::Non) return;
  glm::vec3 around{0};
  // X, Y and Z count from 1 and the vector from 0; Non, which would give -1, has already returned
  // above.
  around[static_cast<int>(axis) - 1] = 1;
  if (relativeTo == Space::World) {
    GetTransform().Turn(speed * seconds, around);
  } else {
    GetTransform().TurnLocal(speed * seconds, around);
  }
}

}  // namespace studio
