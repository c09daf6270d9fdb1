#include "studio/core/Range.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <stdexcept>

#include "engine/device/Random.h"

namespace studio {
namespace {

float Ratio(float value, float by) {
  return value / (by == 0 ? std::numeric_limits<float>::denorm_min() : by);
}

// Up to three decimals, and no 0 before the point.
std::string Short(float value) {
  std::string text = fmt::format("{:.3f}", std::abs(value));
  text.erase(text.find_last_not_of('0') + 1);
  if (text.ends_with('.')) text.pop_back();
  if (text.starts_with('0')) text.erase(0, 1);
  return value < 0 && !text.empty() ? "-" + text : text;
}

}  // namespace

const Range Range::clamp01{0, 1, 0}, Range::clamp100{0, 100, 0};

Range::Range(glm::vec2 range) : Range(std::min(range.x, range.y), std::max(range.x, range.y)) {}
Range::Range(float min, float max) : min(min), max(max) {
  SetCurrent(min);
}
Range::Range(float min, float max, float current) : Range(min, max) {
  SetCurrent(current);
}

void Range::SetCurrent(float value) {
  if (value != _current) _current = Clamp(value);
}

float Range::MinToMaxRatio() const {
  return Ratio(min, max);
}
float Range::MaxToMinRatio() const {
  return Ratio(max, min);
}
float Range::CurrentToMaxRatio() const {
  return Ratio(_current, max);
}
float Range::CurrentPercentage() const {
  return IsZeroLength() ? 0 : (_current - min) / (max - min);
}
float Range::Percentage(float value) const {
  return IsZeroLength() ? 0 : std::clamp((value - min) / (max - min), 0.f, 1.f);
}

float Range::GetRandom(engine::Random& random) const {
  return random.Float(min, max);
}
int Range::IntRandom(engine::Random& random) const {
  return random.Integer(static_cast<int>(min), static_cast<int>(max));
}

void Range::Negate() {
  std::swap(min, max);
  min = -min;
  max = -max;
}
void Range::Offset(float offset) {
  min += offset, max += offset;
}
void Range::Spread(float value) {
  min -= value / 2, max += value / 2;
}
void Range::Scale(float scale) {
  min *= scale, max *= scale;
}

std::string Range::ToString() const {
  return fmt::format("[Min - {} , Max - {}]", Short(min), Short(max));
}

float& Range::operator[](int index) {
  float* const parts[] = {&min, &max, &_current};
  if (index < 0 || index > 2) throw std::out_of_range("index");
  return *parts[index];
}

}  // namespace studio
