#include "engine/animate/Clip.h"

#include <cmath>

namespace engine {

float Clip::Fold(double time) const {
  if (!Repeats()) return static_cast<float>(std::clamp<double>(time, 0, length));
  const double period = wrap == WrapMode::PingPong ? 2. * length : length;
  const double folded = time - std::floor(time / period) * period;
  return static_cast<float>(folded <= length ? folded : period - folded);
}

}  // namespace engine
