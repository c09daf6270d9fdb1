#include "framework/util/Latency.h"

#include <cmath>
#include <numeric>

#include "engine/frame/Clock.h"

namespace framework {
namespace {

float CalcAverage(const std::vector<float>& list) {
  return list.empty() ? 0 : std::reduce(list.begin(), list.end()) / static_cast<float>(list.size());
}

}  // namespace

void LatencyData::StartSample() {
  _lastTime = clock_.Time();
}

void LatencyData::EndSample() {
  _samplesList.push_back(static_cast<float>(clock_.Time() - _lastTime) / 2);
}

float LatencyData::CalcLatency() {
  constexpr float farAway = 0.35f;
  const float average = CalcAverage(_samplesList);
  std::erase_if(_samplesList, [=](float sample) { return std::abs(sample - average) > farAway * average; });
  return CalcAverage(_samplesList);
}

}  // namespace framework
