// How long a message is under way: half of what passes until its answer, measured ten times. Samples that are far from
// the others do not count.
#pragma once

#include <vector>

#include "framework/kernel/Fwd.h"

namespace engine {
class Clock;
}

namespace framework {

class LatencyData {
 public:
  static constexpr int NUM_OF_SAMPLES = 10;

  explicit LatencyData(const engine::Clock& clock) : clock_(clock) {}
  void Reset() { _samplesList.clear(); }
  void StartSample();
  void EndSample();
  bool IsFinished() const { return _samplesList.size() == NUM_OF_SAMPLES; }
  float CalcLatency();  // in seconds; drops the samples that do not count

 private:
  const engine::Clock& clock_;
  std::vector<float> _samplesList;
  double _lastTime = 0;
};

}  // namespace framework
