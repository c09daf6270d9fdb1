// An interval with a current value in it.
#pragma once

#include <glm/vec2.hpp>
#include <string>

namespace engine {
class Random;
}

namespace studio {

struct Range {
  float min = 0, max = 0;

  explicit Range(glm::vec2 range);
  Range(float min, float max);
  Range(float min, float max, float current);
  static const Range clamp01, clamp100;

  float current() const { return _current; }
  void SetCurrent(float value);  // held within the bounds

  bool IsEmpty() const { return min == 0 && max == 0; }
  bool IsZeroLength() const { return min == max; }
  float Avarege() const { return (min + max) * 0.5f; }
  float length() const { return max - min; }
  float MinToMaxRatio() const;
  float MaxToMinRatio() const;
  float CurrentToMaxRatio() const;
  float CurrentOffset() const { return _current - min; }
  float CurrentPercentage() const;      // not held within 0 and 1
  float Percentage(float value) const;  // of the way from min to max, 0 to 1
  float MappedPoint(float normalizedInput) const { return min + (max - min) * normalizedInput; }
  bool Contains(float point) const { return min <= point && point <= max; }
  float Clamp(float value) const { return value < min ? min : value > max ? max : value; }

  float GetRandom(engine::Random& random) const;
  int IntRandom(engine::Random& random) const;  // without the upper bound

  // These leave the current value alone.
  void Negate();
  void Offset(float offset);
  void Spread(float value);
  void Scale(float scale);

  Range Clone() const { return {min, max}; }
  std::string ToString() const;
  float& operator[](int index);  // 0 min, 1 max, 2 current

 private:
  float _current = 0;
};

}  // namespace studio
