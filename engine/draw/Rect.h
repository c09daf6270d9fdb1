#pragma once

#include <algorithm>
#include <glm/vec2.hpp>

namespace engine {

// From the lower left, y up.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  static constexpr Rect Between(glm::vec2 low, glm::vec2 high) {
    return {low.x, low.y, high.x - low.x, high.y - low.y};
  }
  constexpr bool operator==(const Rect&) const = default;
  constexpr float Right() const { return x + width; }
  constexpr float Top() const { return y + height; }
  constexpr glm::vec2 Low() const { return {x, y}; }
  constexpr glm::vec2 High() const { return {x + width, y + height}; }
  constexpr glm::vec2 Size() const { return {width, height}; }
  constexpr glm::vec2 Center() const { return {x + width / 2, y + height / 2}; }
  constexpr bool IsEmpty() const { return width <= 0 || height <= 0; }
  constexpr bool Contains(glm::vec2 point) const {
    return point.x >= x && point.x < Right() && point.y >= y && point.y < Top();
  }
  constexpr bool Overlaps(const Rect& other) const {
    return x < other.Right() && other.x < Right() && y < other.Top() && other.y < Top();
  }
  constexpr Rect Common(const Rect& other) const {  // empty, never negative, where they do not meet
    const glm::vec2 low{std::max(x, other.x), std::max(y, other.y)};
    const glm::vec2 high{std::min(Right(), other.Right()), std::min(Top(), other.Top())};
    return {low.x, low.y, std::max(high.x - low.x, 0.f), std::max(high.y - low.y, 0.f)};
  }
};

// Distances from the four sides of a rectangle.
struct Margins {
  float left = 0, bottom = 0, right = 0, top = 0;
  constexpr bool operator==(const Margins&) const = default;
};

}  // namespace engine
