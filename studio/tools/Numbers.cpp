#include "studio/tools/Numbers.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace studio {

float PavoMath::WrapAngle(float degrees) {
  const float wrapped = std::remainder(degrees, 360.f);
  return std::abs(wrapped) == 180 ? std::copysign(180.f, degrees) : wrapped;
}

int PZRandom::Range(Random& random, int min, int max) {
  random.Seed(random.FreshSeed());
  return random.Integer(min, max);
}

float PZRandom::Range(Random& random, float min, float max) {
  random.Seed(random.FreshSeed());
  return random.Float(min, max);
}

std::size_t PZRandom::RandomByWeight(Random& random, std::span<const int> weights) {
  std::int64_t total = 0;
  for (const int weight : weights) total += std::max(weight, 0);
  auto drawn = static_cast<std::int64_t>(random.Integer(0, static_cast<int>(std::min<std::int64_t>(total, INT32_MAX))));
  for (std::size_t i = 0; i < weights.size(); ++i) {
    drawn -= std::max(weights[i], 0);
    if (drawn < 0) return i;
  }
  return 0;
}

}  // namespace studio
