#include "engine/frame/Clock.h"

#include <algorithm>

namespace engine {

double Clock::RealTime() const {
  return followsFrames_ ? unscaled_ : std::chrono::duration<double>(Steady::now() - start_).count();
}

void Clock::Advance(float seconds) {
  constexpr float longest = 0.25f;  // after a pause the game goes on where it stood
  realDelta_ = std::clamp(seconds, 0.f, longest);
  delta_ = realDelta_ * scale_;
  smoothDelta_ += (delta_ - smoothDelta_) * 0.2f;
  unscaled_ += realDelta_;
  time_ += delta_;
  ++frame_;
}

}  // namespace engine
