// Where an object stands: left-handed, x right, y up, z away from the viewer. Angles are degrees; Euler angles turn
// about z, then x, then y. World values answer at once after any change above.
#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace engine {

class SceneObject;

glm::quat FromEuler(glm::vec3 degrees);
glm::vec3 ToEuler(const glm::quat& rotation);  // each from 0 to 360

class Transform {
 public:
  explicit Transform(SceneObject& object) : object_(object) {}
  Transform(const Transform&) = delete;

  const glm::vec3& LocalPosition() const { return position_; }
  const glm::quat& LocalRotation() const { return rotation_; }
  const glm::vec3& LocalScale() const { return scale_; }
  glm::vec3 LocalEuler() const { return ToEuler(rotation_); }
  void SetLocalPosition(const glm::vec3& position);
  void SetLocalRotation(const glm::quat& rotation);
  void SetLocalScale(const glm::vec3& scale);
  void SetLocalEuler(const glm::vec3& degrees) { SetLocalRotation(FromEuler(degrees)); }

  glm::vec3 Position() const { return Matrix()[3]; }
  glm::quat Rotation() const;
  glm::vec3 Scale() const;  // along the object's own axes
  glm::vec3 Euler() const { return ToEuler(Rotation()); }
  void SetPosition(const glm::vec3& position);
  void SetRotation(const glm::quat& rotation);
  void SetEuler(const glm::vec3& degrees) { SetRotation(FromEuler(degrees)); }

  glm::vec3 Right() const { return Rotation() * glm::vec3(1, 0, 0); }
  glm::vec3 Up() const { return Rotation() * glm::vec3(0, 1, 0); }
  glm::vec3 Forward() const { return Rotation() * glm::vec3(0, 0, 1); }
  void LookAt(const glm::vec3& point, const glm::vec3& up = {0, 1, 0});
  void Turn(float degrees, const glm::vec3& worldAxis);
  void TurnLocal(float degrees, const glm::vec3& ownAxis);

  const glm::mat4& Matrix() const;  // own space to world
  glm::mat4 InverseMatrix() const;
  glm::vec3 ToWorld(const glm::vec3& point) const { return Matrix() * glm::vec4(point, 1); }
  glm::vec3 ToLocal(const glm::vec3& point) const { return InverseMatrix() * glm::vec4(point, 1); }

 private:
  friend class Pane;
  friend class SceneObject;
  void Moved();  // the world values of this object and all below are out of date
  const Transform* Parent() const;

  SceneObject& object_;
  glm::vec3 position_{0}, scale_{1};
  glm::quat rotation_{1, 0, 0, 0};
  mutable glm::mat4 matrix_{1};
  mutable bool stale_ = false;  // if it is, so are all below
};

}  // namespace engine
