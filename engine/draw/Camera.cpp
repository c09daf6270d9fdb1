#include "engine/draw/Camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/draw/Graphics.h"
#include "engine/draw/Stage.h"
#include "engine/frame/World.h"

namespace engine {

namespace {

// Lays the nearest plane that is seen into that one, which is in the camera's view. The farthest still holds all.
glm::mat4 CutBy(const glm::vec4& plane, const glm::mat4& projection) {
  const glm::vec4 corner = glm::inverse(projection) * glm::vec4(glm::sign(glm::vec2(plane)), 1, 1);
  glm::mat4 rows = glm::transpose(projection);
  rows[2] = plane * (2 * glm::dot(rows[3], corner) / glm::dot(plane, corner)) - rows[3];
  return glm::transpose(rows);
}

}  // namespace

void Camera::OnEnable() {
  if (Stage* stage = GetWorld().stage) stage->Add(*this);
}

void Camera::OnDisable() {
  if (Stage* stage = GetWorld().stage) stage->Remove(*this);
}

void Camera::CopyFrom(const Camera& other) {
  for (const Field& field : Fields())
    field.type->copy(reinterpret_cast<char*>(this) + field.offset,
                     reinterpret_cast<const char*>(&other) + field.offset);
  target = other.target;
  aspect = other.aspect;
  GetTransform().SetPosition(other.GetTransform().Position());
  GetTransform().SetRotation(other.GetTransform().Rotation());
}

void Camera::Render() {
  if (Stage* stage = GetWorld().stage) stage->Film(*this);
}

glm::vec2 Camera::TargetSize() const {
  if (target) return {target->Width(), target->Height()};
  return Graphics::Exists() ? glm::vec2(Graphics::Get().Screen().Width(), Graphics::Get().Screen().Height())
                            : glm::vec2(1366, 768);
}

glm::vec2 Camera::PixelSize() const {
  return TargetSize() * viewport.Size();
}

glm::mat4 Camera::View() const {
  // Its scale does not count: a camera in a shrunken rig sees the same.
  const Transform& transform = GetTransform();
  return glm::translate(glm::mat4_cast(glm::conjugate(transform.Rotation())), -transform.Position());
}

glm::mat4 Camera::Projection() const {
  const glm::vec2 pixels = PixelSize();
  const float wide = aspect.value_or(pixels.y > 0 ? pixels.x / pixels.y : 1);
  const glm::mat4 straight = orthographic ? glm::ortho(-size * wide, size * wide, -size, size, near, far)
                                          : glm::perspective(glm::radians(fieldOfView), wide, near, far);
  const glm::mat4 all =
      glm::scale(glm::translate(glm::mat4(1), glm::vec3(lens.Shift(), 0)), {lens.zoom, lens.zoom, 1}) * straight;
  return cut ? CutBy(*cut * glm::inverse(View()), all) : all;
}

glm::vec3 Camera::WorldToViewport(const glm::vec3& point) const {
  const glm::vec4 seen = View() * glm::vec4(point, 1);
  const glm::vec4 clip = Projection() * seen;
  return {glm::vec2(clip) / (clip.w == 0 ? 1e-6f : clip.w) * .5f + .5f, seen.z};
}

glm::vec3 Camera::ViewportToWorld(const glm::vec3& point) const {
  const glm::mat4 projection = Projection();
  const glm::vec2 reach = orthographic ? glm::vec2(1) : glm::vec2(point.z);
  const glm::vec2 across =
      (glm::vec2(point) * 2.f - 1.f - lens.Shift()) * reach / glm::vec2(projection[0][0], projection[1][1]);
  return glm::inverse(View()) * glm::vec4(across, point.z, 1);
}

glm::vec3 Camera::WorldToScreen(const glm::vec3& point) const {
  const glm::vec3 share = WorldToViewport(point);
  return {(viewport.Low() + glm::vec2(share) * viewport.Size()) * TargetSize(), share.z};
}

glm::vec3 Camera::ScreenToWorld(const glm::vec3& point) const {
  return ViewportToWorld({(glm::vec2(point) / TargetSize() - viewport.Low()) / viewport.Size(), point.z});
}

Ray Camera::ViewportRay(glm::vec2 point) const {
  const glm::vec3 start = ViewportToWorld({point, near});
  return {start, glm::normalize(ViewportToWorld({point, near + 1}) - start)};
}

Ray Camera::ScreenRay(glm::vec2 point) const {
  return ViewportRay((point / TargetSize() - viewport.Low()) / viewport.Size());
}

Camera* Camera::Main(const World& world) {
  const SceneObject* object = world.FindTagged("MainCamera");
  return object ? object->Get<Camera>() : nullptr;
}

}  // namespace engine
