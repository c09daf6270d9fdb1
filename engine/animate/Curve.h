// A value over time, drawn through keys without overshoot: it rests where the keys rest.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

namespace engine {

// How a value arrives at a key.
enum class Arrival { Smooth, In, Out, Snap, Linear, Step };
std::optional<Arrival> ArrivalByName(std::string_view name);  // "in", "out", "snap", "linear", "step"

class Curve {
 public:
  struct Key {
    double time = 0;
    double value = 0;
    Arrival arrival = Arrival::Smooth;
  };
  enum class Ends { Hold, Loop };

  // At least one key, in the order of time.
  Curve(std::vector<Key> keys, Ends ends);

  double At(double time) const;
  const std::vector<Key>& Keys() const { return keys_; }

 private:
  std::vector<Key> keys_;
  std::vector<double> slopes_;
  Ends ends_;
};

}  // namespace engine
