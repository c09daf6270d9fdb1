// Numbers with a tolerance, angles, and chance by weight.
#pragma once

#include <glm/gtx/component_wise.hpp>
#include <span>

#include "engine/data/Rect.h"
#include "engine/device/Random.h"

namespace studio {

using engine::Random;
using engine::Rect;

namespace PavoMath {

inline bool IsSameSign(float a, float b) {
  return (a < 0 && b < 0) || (a > 0 && b > 0) || (a == 0 && b == 0);
}
inline bool Approximately(float a, float b, float errorRange) {
  return std::abs(a - b) <= errorRange;
}
template <int count>
bool Approximately(const glm::vec<count, float>& a, const glm::vec<count, float>& b, float errorRange) {
  return glm::compMax(glm::abs(a - b)) <= errorRange;
}

float WrapAngle(float degrees);  // from -180 to 180

inline int RandomInRange(Random& random, int min, int max) {  // without max
  return random.Integer(min, max);
}
inline float RandomInRange(Random& random, float min, float max) {
  return min < max ? random.Float(min, max) : min;
}
template <int count>
glm::vec<count, float> RandomInRange(Random& random, const glm::vec<count, float>& a, const glm::vec<count, float>& b) {
  glm::vec<count, float> value;
  for (int i = 0; i < count; ++i) value[i] = random.Float(std::min(a[i], b[i]), std::max(a[i], b[i]));
  return value;
}

inline Rect Scale(const Rect& rect, glm::vec2 scale) {
  return {rect.x * scale.x, rect.y * scale.y, rect.width * scale.x, rect.height * scale.y};
}
inline Rect Round(const Rect& rect) {  // halves to the even neighbour
  return {std::nearbyint(rect.x), std::nearbyint(rect.y), std::nearbyint(rect.width), std::nearbyint(rect.height)};
}

}  // namespace PavoMath

namespace PZRandom {

// These begin anew from a seed that nobody can foresee.
int Range(Random& random, int min, int max);
float Range(Random& random, float min, float max);
inline bool Bool(Random& random) {
  return random.Float(0, 2) >= 1;
}
// An index, the more often the higher its weight; 0 when there is nothing to choose from.
std::size_t RandomByWeight(Random& random, std::span<const int> weights);

}  // namespace PZRandom

}  // namespace studio
