#include "engine/frame/Ease.h"

#include <cmath>
#include <numbers>

namespace engine {
namespace {

constexpr float pi = std::numbers::pi_v<float>;

float Power(float t, int power) {
  float value = t;
  while (--power > 0) value *= t;
  return value;
}
float Expo(float t) {
  return (std::exp2(10 * t) - 1) / 1023;
}
float Circ(float t) {
  return 1 - std::sqrt(std::max(0.f, 1 - t * t));
}
float Back(float t) {
  return t * t * (2.70158f * t - 1.70158f);
}
float Elastic(float t) {
  return -std::exp2(10 * t - 10) * std::sin((t - 1.075f) * 2 * pi / 0.3f);
}
float Bounce(float t) {  // as it lands; the way in is its mirror
  constexpr float steep = 7.5625f, width = 2.75f;
  constexpr float hops[][2] = {{0, 0}, {1.5f, 0.75f}, {2.25f, 0.9375f}, {2.625f, 0.984375f}};
  const int hop = t < 1 / width ? 0 : t < 2 / width ? 1 : t < 2.5f / width ? 2 : 3;
  t -= hops[hop][0] / width;
  return steep * t * t + hops[hop][1];
}

// The way in of each family; the others are its mirror images.
float In(int family, float t) {
  switch (family) {
    case 0:
      return 1 - std::cos(t * pi / 2);
    case 1:
    case 2:
    case 3:
    case 4:
      return Power(t, family + 1);
    case 5:
      return Expo(t);
    case 6:
      return Circ(t);
    case 7:
      return Back(t);
    case 8:
      return Elastic(t);
    default:
      return 1 - Bounce(1 - t);
  }
}

}  // namespace

float Eased(Ease ease, float share) {
  if (share <= 0) return 0;
  if (share >= 1) return 1;
  if (ease == Ease::Linear) return share;
  if (ease == Ease::Spring)
    return 1 - std::pow(1 - share, 2.2f) * std::cos(share * pi * (0.2f + 2.5f * Power(share, 3)));
  const int index = static_cast<int>(ease) - 1, family = index / 3;
  switch (index % 3) {
    case 0:
      return In(family, share);
    case 1:
      return 1 - In(family, 1 - share);
    default:
      return share < 0.5f ? In(family, share * 2) / 2 : 1 - In(family, 2 - share * 2) / 2;
  }
}

}  // namespace engine
