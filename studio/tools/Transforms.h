// Poses: changing one axis, keeping a pose and giving it to another object, and objects that turn.
#pragma once

#include "engine/object/SceneObject.h"
#include "studio/Fwd.h"

namespace studio {

using engine::Transform;

namespace detail {

// What one axis of a position is set to, or moved by.
template <int axis>
void SetAxis(Transform& transform, float value) {
  glm::vec3 position = transform.Position();
  position[axis] = value;
  transform.SetPosition(position);
}
template <int axis>
void SetLocalAxis(Transform& transform, float value) {
  glm::vec3 position = transform.LocalPosition();
  position[axis] = value;
  transform.SetLocalPosition(position);
}
template <int axis>
void AddAxis(Transform& transform, float value) {
  SetAxis<axis>(transform, transform.Position()[axis] + value);
}
template <int axis>
void AddLocalAxis(Transform& transform, float value) {
  SetLocalAxis<axis>(transform, transform.LocalPosition()[axis] + value);
}

}  // namespace detail

inline constexpr auto Set_X = detail::SetAxis<0>, Set_Y = detail::SetAxis<1>, Set_Z = detail::SetAxis<2>;
inline constexpr auto SetLocal_X = detail::SetLocalAxis<0>, SetLocal_Y = detail::SetLocalAxis<1>,
                      SetLocal_Z = detail::SetLocalAxis<2>;
inline constexpr auto Add_X = detail::AddAxis<0>, Add_Y = detail::AddAxis<1>, Add_Z = detail::AddAxis<2>;
inline constexpr auto AddLocal_X = detail::AddLocalAxis<0>, AddLocal_Y = detail::AddLocalAxis<1>,
                      AddLocal_Z = detail::AddLocalAxis<2>;

inline void Add(Transform& transform, const glm::vec3& add) {
  transform.SetPosition(transform.Position() + add);
}
inline void AddLocal(Transform& transform, const glm::vec3& offset) {
  transform.SetLocalPosition(transform.LocalPosition() + offset);
}

void RemoveAllChildren(SceneObject& target);
void SetChildLayer(SceneObject& target, int layer);  // of all below it, but not its own
inline void SetSelfAndChildLayer(SceneObject& target, int layer) {
  target.SetLayerOfAll(layer);
}

// A pose, local to the parent or in the world.
struct PavoTransformInfo {
  glm::vec3 Position{0}, EulerAngles{0}, Scale{1};
  bool IsLocal = true;
  FIELDS(PavoTransformInfo, Position, EulerAngles, Scale, IsLocal)

  static PavoTransformInfo Of(const Transform& transform, bool isLocal);
  // Gives the object that pose, whatever the scale of its own parent. No scale may be 0.
  void ApplyToTransform(Transform& transform) const;
};

enum class AroundAxis { Non, X, Y, Z };
enum class Space { World, Self };
ENUM_NAMES(AroundAxis, Non, X, Y, Z)
ENUM_NAMES(Space, World, Self)

class PavoTransformRotate : public Component {
 public:
  float speed = 10;  // degrees a second
  AroundAxis axis = AroundAxis::Y;
  Space relativeTo = Space::World;
  FIELDS(PavoTransformRotate, speed, axis, relativeTo)

 protected:
  void OnUpdate(float seconds) override;
};

}  // namespace studio
