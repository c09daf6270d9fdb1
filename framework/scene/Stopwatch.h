// How long something takes, for the log.
#pragma once

#include "engine/frame/Clock.h"

namespace framework {

class Stopwatch {
 public:
  explicit Stopwatch(const engine::Clock& clock) : clock_(clock), time_(clock.RealTime()), frame_(clock.Frame()) {}
  double Seconds() const { return clock_.RealTime() - time_; }
  std::int64_t Frames() const { return clock_.Frame() - frame_; }

 private:
  const engine::Clock& clock_;
  const double time_;
  const std::int64_t frame_;
};

}  // namespace framework
