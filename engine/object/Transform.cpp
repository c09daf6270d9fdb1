#include "engine/object/Transform.h"

#include <cmath>

#include "engine/object/Pane.h"
#include "engine/object/SceneObject.h"

namespace engine {

glm::quat FromEuler(glm::vec3 degrees) {
  const glm::vec3 angle = glm::radians(degrees);
  return glm::angleAxis(angle.y, glm::vec3(0, 1, 0)) * glm::angleAxis(angle.x, glm::vec3(1, 0, 0)) *
         glm::angleAxis(angle.z, glm::vec3(0, 0, 1));
}

glm::vec3 ToEuler(const glm::quat& rotation) {
  const glm::mat3 m = glm::mat3_cast(glm::normalize(rotation));
  const float sine = glm::clamp(-m[2][1], -1.f, 1.f);
  glm::vec3 angle;
  if (std::abs(sine) > 0.99999f) {  // looking straight up or down: only the sum of y and z is defined
    angle = {std::copysign(glm::half_pi<float>(), sine), std::atan2(-m[0][2], m[0][0]), 0};
  } else {
    angle = {std::asin(sine), std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1])};
  }
  angle = glm::degrees(angle);
  for (int i = 0; i < 3; ++i)
    if (angle[i] < -0.0001f) angle[i] += 360;
  return angle;
}

const Transform* Transform::Parent() const {
  const SceneObject* parent = object_.Parent();
  return parent ? &parent->transform : nullptr;
}

void Transform::SetLocalPosition(const glm::vec3& position) {
  position_ = position;
  if (Pane* pane = object_.GetPane()) pane->TakePosition();
  Moved();
}

void Transform::SetLocalRotation(const glm::quat& rotation) {
  rotation_ = glm::normalize(rotation);
  Moved();
}

void Transform::SetLocalScale(const glm::vec3& scale) {
  scale_ = scale;
  Moved();
}

glm::quat Transform::Rotation() const {
  const Transform* parent = Parent();
  return parent ? parent->Rotation() * rotation_ : rotation_;
}

glm::vec3 Transform::Scale() const {
  const glm::mat3 own = glm::mat3_cast(glm::conjugate(Rotation())) * glm::mat3(Matrix());
  return {own[0][0], own[1][1], own[2][2]};
}

void Transform::SetPosition(const glm::vec3& position) {
  const Transform* parent = Parent();
  SetLocalPosition(parent ? parent->ToLocal(position) : position);
}

void Transform::SetRotation(const glm::quat& rotation) {
  const Transform* parent = Parent();
  SetLocalRotation(parent ? glm::conjugate(parent->Rotation()) * rotation : rotation);
}

void Transform::LookAt(const glm::vec3& point, const glm::vec3& up) {
  const glm::vec3 to = point - Position();
  if (glm::dot(to, to) < 1e-12f) return;
  const glm::vec3 forward = glm::normalize(to);
  glm::vec3 right = glm::cross(up, forward);
  if (glm::dot(right, right) < 1e-8f) right = glm::cross(glm::vec3(0, 0, forward.y > 0 ? -1 : 1), forward);
  right = glm::normalize(right);
  SetRotation(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

void Transform::Turn(float degrees, const glm::vec3& worldAxis) {
  SetRotation(glm::angleAxis(glm::radians(degrees), glm::normalize(worldAxis)) * Rotation());
}

void Transform::TurnLocal(float degrees, const glm::vec3& ownAxis) {
  SetLocalRotation(rotation_ * glm::angleAxis(glm::radians(degrees), glm::normalize(ownAxis)));
}

const glm::mat4& Transform::Matrix() const {
  if (!stale_) return matrix_;
  glm::mat4 own = glm::mat4_cast(rotation_);
  own[0] *= scale_.x;
  own[1] *= scale_.y;
  own[2] *= scale_.z;
  own[3] = glm::vec4(position_, 1);
  const Transform* parent = Parent();
  matrix_ = parent ? parent->Matrix() * own : own;
  stale_ = false;
  return matrix_;
}

glm::mat4 Transform::InverseMatrix() const {
  const glm::mat4& matrix = Matrix();
  // Something hidden by a scale of 0 has no inverse; its place alone still answers sensibly.
  if (std::abs(glm::determinant(glm::mat3(matrix))) < 1e-18f)
    return glm::translate(glm::mat4(1), -glm::vec3(matrix[3]));
  return glm::inverse(matrix);
}

void Transform::Moved() {
  if (stale_) return;
  stale_ = true;
  for (const auto& child : object_.Children()) child->transform.Moved();
}

}  // namespace engine
