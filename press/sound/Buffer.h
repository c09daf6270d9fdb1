// What sounds are made of: stereo samples in memory, and chance that falls the same on every machine.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace press::sound {

constexpr int sampleRate = 44100;

// A ring wraps what runs over its end into its beginning: so the tails of a loop are heard in its next round.
struct Buffer {
  std::vector<float> left, right;
  bool ring = false;

  Buffer(std::size_t size, bool ring) : left(size), right(size), ring(ring) {}
  std::size_t Size() const { return left.size(); }

  void Add(std::int64_t at, float l, float r) {
    const auto size = static_cast<std::int64_t>(Size());
    if (ring) at = (at % size + size) % size;
    if (at < 0 || at >= size) return;
    left[at] += l;
    right[at] += r;
  }
};

struct Random {
  std::uint32_t state;

  explicit Random(std::uint32_t seed) : state(seed * 2654435761u + 12345u) {
    Next();
    Next();
  }
  float Next() {  // 0 to 1
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return static_cast<float>(state >> 8) / 16777216.f;
  }
  float Both() { return Next() * 2 - 1; }  // -1 to 1
};

}  // namespace press::sound
