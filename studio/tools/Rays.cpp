#include "studio/tools/Rays.h"

#include "engine/frame/World.h"
#include "engine/input/Input.h"

namespace studio {

Ray PavoRay::RayByWorldPos(const Camera& camera, const glm::vec3& point) {
  const glm::vec3 eye = camera.GetTransform().Position();
  return {eye, glm::normalize(point - eye)};
}

std::optional<RayHit> PavoRay::RaycastByScreenPos(const Camera& camera, glm::vec2 screen, std::optional<float> distance,
                                                  LayerMask layers) {
  return engine::CastRay(camera.GetWorld(), camera.ScreenRay(screen), distance.value_or(camera.far), layers);
}

std::optional<RayHit> PavoRay::RaycastByViewPort(const Camera& camera, glm::vec2 viewPort,
                                                 std::optional<float> distance, LayerMask layers) {
  return engine::CastRay(camera.GetWorld(), camera.ViewportRay(viewPort), distance.value_or(camera.far), layers);
}

std::optional<RayHit> PavoRay::RaycastByWorldPos(const Camera& camera, const glm::vec3& point,
                                                 std::optional<float> distance, LayerMask layers) {
  return engine::CastRay(camera.GetWorld(), RayByWorldPos(camera, point), distance.value_or(camera.far), layers);
}

bool PavoRay::IsRayInTargetBounds(const Ray& ray, const engine::Transform& target, const engine::Bounds& box) {
  const glm::vec3 center = target.ToWorld(box.Center()), half = box.Size() / 2.f;  // neither turned nor scaled
  return engine::Bounds{center - half, center + half}.Meets(ray).has_value();
}

glm::vec3 PavoRay::ConvertCameraPos(const glm::vec3& point, const Camera& from, const Camera& to) {
  return to.ScreenToWorld(from.WorldToScreen(point));
}

std::optional<RayHit> PZCollider::GetColliderHit(const Camera& camera, Collider& collider, glm::vec2 screen,
                                                 float within) {
  return collider.Cast(camera.ScreenRay(screen), within);
}

bool PZCollider::IsTouchCollider(const Camera& camera, Collider& collider) {
  return GetColliderHit(camera, collider, camera.GetWorld().machine.input->Pointer()).has_value();
}

bool PZCollider::IsTouchUICollider(Collider& collider, const glm::vec3& point) {
  constexpr float before = 100;
  return collider.Cast({point - glm::vec3(0, 0, before), {0, 0, 1}}, 2 * before).has_value();
}

std::vector<RayHit> PZCollider::GetHitList(const Camera& camera, glm::vec2 screen) {
  return engine::CastRayAll(camera.GetWorld(), camera.ScreenRay(screen), reach);
}

}  // namespace studio
