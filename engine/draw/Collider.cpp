#include "engine/draw/Collider.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/SolidRenderer.h"
#include "engine/frame/World.h"

namespace engine {

SceneObject& RayHit::Object() const {
  return collider->Object();
}

std::optional<RayHit> Collider::Cast(const Ray& ray, float distance) {
  const glm::mat4 toOwn = GetTransform().InverseMatrix();
  const Ray own{toOwn * glm::vec4(ray.origin, 1), toOwn * glm::vec4(glm::normalize(ray.direction), 0)};
  std::optional<RayHit> hit = Meet(own);
  if (!hit || hit->distance > distance) return std::nullopt;
  hit->collider = this;
  hit->point = ray.origin + glm::normalize(ray.direction) * hit->distance;
  hit->normal = glm::normalize(glm::transpose(glm::mat3(toOwn)) * hit->normal);
  return hit;
}

Bounds BoxCollider::WorldBounds() const {
  return Bounds{center - size / 2.f, center + size / 2.f}.Moved(GetTransform().Matrix());
}

std::optional<RayHit> BoxCollider::Meet(const Ray& ray) const {
  const auto distance = Bounds{center - size / 2.f, center + size / 2.f}.Meets(ray);
  if (!distance) return std::nullopt;
  const glm::vec3 share = (ray.At(*distance) - center) / glm::max(size, glm::vec3(1e-9f));
  const glm::vec3 away = glm::abs(share);
  const int side = away.x >= away.y && away.x >= away.z ? 0 : away.y >= away.z ? 1 : 2;
  RayHit hit{.distance = *distance};
  hit.normal[side] = share[side] < 0 ? -1.f : 1.f;
  return hit;
}

Bounds SphereCollider::WorldBounds() const {
  return Bounds{center - radius, center + radius}.Moved(GetTransform().Matrix());
}

std::optional<RayHit> SphereCollider::Meet(const Ray& ray) const {
  const glm::vec3 from = ray.origin - center;
  const float a = glm::dot(ray.direction, ray.direction), b = glm::dot(from, ray.direction);
  const float inside = b * b - a * (glm::dot(from, from) - radius * radius);
  if (inside < 0) return std::nullopt;
  const float distance = (-b - std::sqrt(inside)) / a;
  if (distance < 0) return std::nullopt;
  return RayHit{.distance = distance, .normal = ray.At(distance) - center};
}

const Mesh* MeshCollider::Used() const {
  if (mesh) return mesh.get();
  const auto* renderer = Object().Get<SolidRenderer>();
  return renderer ? renderer->mesh.get() : nullptr;
}

Bounds MeshCollider::WorldBounds() const {
  const Mesh* used = Used();
  return used ? used->LocalBounds().Moved(GetTransform().Matrix())
              : Bounds{GetTransform().Position(), GetTransform().Position()};
}

std::optional<RayHit> MeshCollider::Meet(const Ray& ray) const {
  const Mesh* used = Used();
  if (!used || !used->LocalBounds().Meets(ray)) return std::nullopt;
  const MeshData& data = used->Data();
  std::optional<RayHit> nearest;
  for (std::size_t i = 0; i + 2 < data.triangles.size(); i += 3) {
    const std::uint16_t* corner = &data.triangles[i];
    const glm::vec3 &a = data.skin[corner[0]].position, &b = data.skin[corner[1]].position,
                    &c = data.skin[corner[2]].position;
    const auto met = engine::Meet(ray, a, b, c);
    if (!met || (nearest && met->distance >= nearest->distance)) continue;
    const glm::vec3 outwards = glm::cross(b - a, c - a);
    if (glm::dot(outwards, ray.direction) >= 0) continue;
    const auto mix = [&](glm::vec2 (*uv)(const TextureVertex&)) {
      return uv(data.texture[corner[0]]) * met->shares.x + uv(data.texture[corner[1]]) * met->shares.y +
             uv(data.texture[corner[2]]) * met->shares.z;
    };
    nearest = RayHit{.distance = met->distance,
                     .normal = outwards,
                     .triangle = static_cast<int>(i / 3),
                     .uv = mix(FirstUv),
                     .uv2 = mix(SecondUv)};
  }
  return nearest;
}

std::vector<RayHit> CastRayAll(const World& world, const Ray& ray, float distance, LayerMask layers) {
  std::vector<RayHit> hits;
  for (Collider* collider : world.FindAll<Collider>())
    if (collider->IsRunning() && layers.Has(collider->Object().Layer()))
      if (const auto hit = collider->Cast(ray, distance)) hits.push_back(*hit);
  std::ranges::sort(hits, {}, &RayHit::distance);
  return hits;
}

std::optional<RayHit> CastRay(const World& world, const Ray& ray, float distance, LayerMask layers) {
  const std::vector<RayHit> hits = CastRayAll(world, ray, distance, layers);
  return hits.empty() ? std::nullopt : std::optional(hits.front());
}

}  // namespace engine
