#include "press/clips/Gait.h"

#include <cmath>
#include <numbers>

namespace press {

namespace {

struct Foot {
  double out = 0, forward = 0, up = 0, heel = 0;
};

// On the floor the ball moves back exactly with it, so it cannot slide.
Foot Standing(const Gait& gait, double phase) {
  const double part = phase / gait.stance;
  return {gait.track, gait.front - gait.speed * gait.cycle * phase, 0,
          -gait.strike * std::pow(std::max(0.0, 1 - part / .16), 1.5) +
              gait.push * std::pow(std::max(0.0, part - .52) / .48, 1.7)};
}

// In the air it leaves and meets the floor at the floor's speed.
Foot Swinging(const Gait& gait, double phase) {
  const double u = (phase - gait.stance) / (1 - gait.stance), rest = 1 - u;
  const double back = gait.front - gait.speed * gait.cycle * gait.stance;
  const double slope = -gait.speed * gait.cycle * (1 - gait.stance);
  const double arc = std::sin(std::numbers::pi * u);
  Foot foot;
  foot.out = gait.track + gait.round * arc * arc;
  foot.forward = (1 + 2 * u) * rest * rest * back + u * rest * rest * slope + u * u * (3 - 2 * u) * gait.front -
                 u * u * rest * slope;
  foot.up = gait.lift * std::pow(arc, 1.5) * (1 - .35 * u);
  foot.heel = gait.push * std::pow(1 - std::pow(std::min(1.0, u / .75), 1.3), 1.2) * (1 + .25 * arc) -
              gait.strike * std::pow(std::max(0.0, (u - .45) / .55), 1.2);
  return foot;
}

}  // namespace

void StepInGait(const Gait& gait, double phase, Channels& channels) {
  for (const auto& [name, delay] : {std::pair("foot.l.", 0.0), std::pair("foot.r.", 0.5)}) {
    const double own = phase + delay - std::floor(phase + delay);
    const Foot foot = own < gait.stance ? Standing(gait, own) : Swinging(gait, own);
    const std::string prefix = name;
    channels[prefix + "out"] = foot.out;
    channels[prefix + "fwd"] = foot.forward;
    channels[prefix + "up"] = foot.up;
    channels[prefix + "heel"] = foot.heel;
    channels[prefix + "turn"] = gait.toeout;
  }
}

}  // namespace press
