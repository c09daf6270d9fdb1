#include "engine/draw/LineRenderer.h"

#include <cmath>

#include "engine/draw/Batch.h"
#include "engine/draw/Graphics.h"
#include "engine/object/SceneObject.h"

namespace engine {
namespace {

constexpr float stepOfJoin = glm::radians(20.f);

Color Between(const Color& a, const Color& b, float t) {
  return {std::lerp(a.r, b.r, t), std::lerp(a.g, b.g, t), std::lerp(a.b, b.b, t), std::lerp(a.a, b.a, t)};
}

}  // namespace

Bounds LineRenderer::WorldBounds() const {
  Bounds bounds = Bounds::Around(points);
  const glm::vec3 half(std::max(startWidth, endWidth) / 2);
  return Bounds{bounds.low - half, bounds.high + half}.Moved(GetTransform().Matrix());
}

void LineRenderer::Draw(const View& view) {
  std::vector<glm::vec3> path;
  for (const glm::vec3& point : points) {
    const glm::vec3 at = GetTransform().ToWorld(point);
    if (path.empty() || glm::distance(path.back(), at) > 1e-6f) path.push_back(at);
  }
  if (closed && path.size() > 2) path.push_back(path.front());
  if (path.size() < 2) return;
  std::vector<float> lengths{0};
  for (std::size_t i = 1; i < path.size(); ++i) lengths.push_back(lengths.back() + glm::distance(path[i - 1], path[i]));

  // Pairs of corners, one on each side. At a bend the outer side goes round in steps, the inner one stays at one point.
  std::vector<Batch::Corner> corners;
  const float scale = glm::length(glm::vec3(GetTransform().Matrix()[0]));
  const auto pair = [&](std::size_t at, glm::vec3 left, glm::vec3 right) {
    const float share = lengths[at] / lengths.back(), half = std::lerp(startWidth, endWidth, share) * scale / 2;
    const Color color = Between(startColor, endColor, share);
    corners.push_back({path[at] + left * half, {share, 1}, color});
    corners.push_back({path[at] + right * half, {share, 0}, color});
  };
  const auto sideOf = [&](std::size_t segment) {
    const glm::vec3 along = path[segment + 1] - path[segment];
    const glm::vec3 seen = view.orthographic ? view.forward : path[segment] - view.eye;
    const glm::vec3 side = glm::cross(seen, along);
    const float length = glm::length(side);
    return length > 1e-9f ? side / length : view.up;
  };
  glm::vec3 side = sideOf(0);
  pair(0, side, -side);
  for (std::size_t i = 1; i + 1 < path.size(); ++i) {
    const glm::vec3 next = sideOf(i);
    const float cosine = std::clamp(glm::dot(side, next), -1.f, 1.f), angle = std::acos(cosine);
    const bool bendsLeft = glm::dot(next, path[i] - path[i - 1]) < 0;
    const glm::vec3 inner = (side + next) / std::max(1 + cosine, .2f);
    const int steps = std::max(1, static_cast<int>(std::ceil(angle / stepOfJoin)));
    for (int step = 0; step <= steps; ++step) {
      const float t = static_cast<float>(step) / static_cast<float>(steps);
      const glm::vec3 mixed = side * (1 - t) + next * t;
      const glm::vec3 outer = glm::dot(mixed, mixed) > 1e-9f ? glm::normalize(mixed) : next;
      bendsLeft ? pair(i, inner, -outer) : pair(i, outer, -inner);
      if (angle < 1e-3f) break;
    }
    side = next;
  }
  pair(path.size() - 1, side, -side);

  std::vector<std::uint32_t> triangles;
  for (std::uint32_t i = 0; i + 3 < corners.size(); i += 2)
    triangles.insert(triangles.end(), {i, i + 1, i + 2, i + 2, i + 1, i + 3});
  const Material* own = MaterialAt(0);
  const std::shared_ptr<Texture> texture = own ? own->MainTexture() : nullptr;
  view.batch.SetTransform(glm::mat4(1));
  view.batch.Triangles(texture ? *texture : *Graphics::Get().White(), corners, triangles, own ? own : view.flat);
}

}  // namespace engine
