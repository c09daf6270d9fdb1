#include "engine/draw/Geometry.h"

#include <algorithm>

namespace engine {

Bounds Bounds::Around(std::span<const glm::vec3> points) {
  if (points.empty()) return {};
  Bounds bounds{points[0], points[0]};
  for (const glm::vec3& point : points) bounds = bounds.With({point, point});
  return bounds;
}

Bounds Bounds::Moved(const glm::mat4& matrix) const {
  const glm::vec3 center = matrix * glm::vec4(Center(), 1), half = Size() / 2.f;
  const glm::vec3 reach = glm::abs(glm::vec3(matrix[0])) * half.x + glm::abs(glm::vec3(matrix[1])) * half.y +
                          glm::abs(glm::vec3(matrix[2])) * half.z;
  return {center - reach, center + reach};
}

std::optional<float> Bounds::Meets(const Ray& ray) const {
  float enter = 0, leave = std::numeric_limits<float>::max();
  for (int i = 0; i < 3; ++i) {
    if (ray.direction[i] == 0) {
      if (ray.origin[i] < low[i] || ray.origin[i] > high[i]) return std::nullopt;
      continue;
    }
    const float a = (low[i] - ray.origin[i]) / ray.direction[i], b = (high[i] - ray.origin[i]) / ray.direction[i];
    enter = std::max(enter, std::min(a, b));
    leave = std::min(leave, std::max(a, b));
  }
  return enter <= leave ? std::optional(enter) : std::nullopt;
}

std::optional<TriangleHit> Meet(const Ray& ray, const glm::vec3& a, const glm::vec3& b, const glm::vec3& c) {
  const glm::vec3 ab = b - a, ac = c - a, across = glm::cross(ray.direction, ac);
  const float size = glm::dot(ab, across);
  if (size == 0) return std::nullopt;
  const glm::vec3 from = ray.origin - a;
  const float second = glm::dot(from, across) / size;
  if (second < 0 || second > 1) return std::nullopt;
  const glm::vec3 up = glm::cross(from, ab);
  const float third = glm::dot(ray.direction, up) / size;
  if (third < 0 || second + third > 1) return std::nullopt;
  const float distance = glm::dot(ac, up) / size;
  if (distance < 0) return std::nullopt;
  return TriangleHit{distance, {1 - second - third, second, third}};
}

}  // namespace engine
