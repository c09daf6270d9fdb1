// Rays and boxes in space.
#pragma once

#include <glm/glm.hpp>
#include <optional>
#include <span>

namespace engine {

struct Ray {
  glm::vec3 origin{0}, direction{0, 0, 1};
  glm::vec3 At(float distance) const { return origin + direction * distance; }
};

struct Bounds {
  glm::vec3 low{0}, high{0};

  static Bounds Around(std::span<const glm::vec3> points);
  glm::vec3 Center() const { return (low + high) / 2.f; }
  glm::vec3 Size() const { return high - low; }
  Bounds With(const Bounds& other) const { return {glm::min(low, other.low), glm::max(high, other.high)}; }
  Bounds Moved(const glm::mat4& matrix) const;       // those of the turned box
  std::optional<float> Meets(const Ray& ray) const;  // the distance at which it enters; 0 from within
};

struct TriangleHit {
  float distance;
  glm::vec3 shares;  // of the three corners
};
// From both sides.
std::optional<TriangleHit> Meet(const Ray& ray, const glm::vec3& a, const glm::vec3& b, const glm::vec3& c);

}  // namespace engine
