// What lies under a point of the screen, and where a ray meets a plane. Without a camera of your own, give
// *Camera::Main(world).
//
//   if (const auto hit = PavoRay::RaycastByScreenPos(camera, tap.position, 100, dresses)) Paint(hit->uv);
#pragma once

#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "studio/Fwd.h"

namespace studio {

using engine::Camera;
using engine::Collider;
using engine::LayerMask;
using engine::Ray;
using engine::RayHit;

namespace PavoRay {

Ray RayByWorldPos(const Camera& camera, const glm::vec3& point);  // from the camera towards it

// The nearest hit. Without a distance a ray reaches as far as the camera sees.
std::optional<RayHit> RaycastByScreenPos(const Camera& camera, glm::vec2 screen, std::optional<float> distance = {},
                                         LayerMask layers = engine::touchable);
std::optional<RayHit> RaycastByViewPort(const Camera& camera, glm::vec2 viewPort, std::optional<float> distance = {},
                                        LayerMask layers = engine::touchable);
std::optional<RayHit> RaycastByWorldPos(const Camera& camera, const glm::vec3& point,
                                        std::optional<float> distance = {}, LayerMask layers = engine::touchable);

// Where the ray has that coordinate; far off for one that runs beside the plane.
template <int axis>
glm::vec3 WorldPosOn(const Ray& ray, float value) {
  return ray.At((value - ray.origin[axis]) / ray.direction[axis]);
}
inline constexpr auto GetWorldPosByX = WorldPosOn<0>, GetWorldPosByY = WorldPosOn<1>, GetWorldPosByZ = WorldPosOn<2>;

bool IsRayInTargetBounds(const Ray& ray, const engine::Transform& target, const engine::Bounds& box);

// What the second camera shows at the place where the first shows the point, equally deep.
glm::vec3 ConvertCameraPos(const glm::vec3& point, const Camera& from, const Camera& to);

}  // namespace PavoRay

namespace PZCollider {

constexpr float reach = 1000;

// That collider alone.
std::optional<RayHit> GetColliderHit(const Camera& camera, Collider& collider, glm::vec2 screen, float within = reach);
bool IsTouchCollider(const Camera& camera, Collider& collider);      // by the pointer, where it is now
bool IsTouchUICollider(Collider& collider, const glm::vec3& point);  // seen straight from the front

std::vector<RayHit> GetHitList(const Camera& camera, glm::vec2 screen);  // the nearest first

template <class T>
std::vector<T*> GetComponents(const Camera& camera, glm::vec2 screen) {
  std::vector<T*> all;
  for (const RayHit& hit : GetHitList(camera, screen))
    if (T* found = hit.Object().template Get<T>()) all.push_back(found);
  return all;
}
// Of the nearest thing, and only if that is near.
template <class T>
T* GetComponent(const Camera& camera, glm::vec2 screen) {
  const auto hit = PavoRay::RaycastByScreenPos(camera, screen, 100);
  return hit ? hit->Object().template Get<T>() : nullptr;
}

}  // namespace PZCollider

}  // namespace studio
