// The one source of chance in the game. It belongs to the application; a game played by script gives it a seed and
// then draws the same numbers each time.
#pragma once

#include <cmath>
#include <cstdint>
#include <random>

namespace engine {

class Random {
 public:
  Random() : Random(std::random_device()()) { fixed_ = false; }
  explicit Random(std::uint32_t seed) : numbers_(seed), seeds_(seed + 1), fixed_(true) {}

  // From the first bound up to, but without, the second; the first when there is nothing between them.
  int Integer(int from, int below) {
    if (below <= from) return from;
    const auto span = static_cast<std::uint64_t>(static_cast<std::int64_t>(below) - from);
    return static_cast<int>(from + static_cast<std::int64_t>(numbers_() * span >> 32));
  }

  // Both bounds may come up.
  float Float(float from, float to) {
    constexpr float steps = (1 << 24) - 1;
    return std::lerp(from, to, static_cast<float>(numbers_() >> 8) / steps);
  }

  void Seed(std::uint32_t seed) { numbers_.seed(seed); }

  // A seed that nobody can foresee, unless this run is to repeat exactly.
  std::uint32_t FreshSeed() { return fixed_ ? static_cast<std::uint32_t>(seeds_()) : std::random_device()(); }

 private:
  std::mt19937 numbers_, seeds_;  // prescribed to the last bit, unlike the library's distributions
  bool fixed_;
};

}  // namespace engine
