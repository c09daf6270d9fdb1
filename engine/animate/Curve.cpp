/*
 * Turns timed keys into a value at any moment. The constructor works out a slope for each key; At
 * finds the two keys around the moment, warps the part between them by the later key's arrival,
 * and blends their values, for curved arrivals with both slopes. Keys and slopes share their
 * index.
 */
#include "engine/animate/Curve.h"

#include <cmath>

namespace engine {

namespace {

// The steepest slope at a key that keeps the curve between its neighbours.
double Slope(double before, double after, double widthBefore, double widthAfter) {
  // A peak, a dip or a flat side rests at the key, which also keeps zero out of the divisions
  // below.
  if (before * after <= 0) return 0;
  // A weighted harmonic mean leans towards the gentler side: with equal widths, slopes of 1 and 3
  // give 1.5, not 2.
  return 3 * (widthBefore + widthAfter) /
         ((2 * widthAfter + widthBefore) / before + (widthAfter + 2 * widthBefore) / after);
}

double Arrive(Arrival arrival, double part) {
  switch (arrival) {
    case Arrival::In:
      return std::pow(part, 1.6);
    case Arrival::Out:
      return 1 - std::pow(1 - part, 1.6);
    case Arrival::Snap:
      return 1 - std::pow(1 - part, 2.6);
    default:
      return part;
  }
}

}  // namespace

std::optional<Arrival> ArrivalByName(std::string_view name) {
  constexpr std::pair<std::string_view, Arrival> names[] = {{"in", Arrival::In},
                                                            {"out", Arrival::Out},
                                                            {"snap", Arrival::Snap},
                                                            {"linear", Arrival::Linear},
                                                            {"step", Arrival::Step}};
  for (const auto& [known, arrival] : names)
    if (known == name) return arrival;
  return std::nullopt;
}

// The size of slopes_ is read from keys_, so keys_ must stay declared before it.
Curve::Curve(std::vector<Key> keys, Ends ends) : keys_(std::move(keys)), slopes_(keys_.size(), 0.0), ends_(ends) {
  assert(!keys_.empty());
  const std::size_t last = keys_.size() - 1;
  const auto width = [&](std::size_t i) { return keys_[i + 1].time - keys_[i].time; };
  const auto rise = [&](std::size_t i) { return (keys_[i + 1].value - keys_[i].value) / width(i); };
  for (std::size_t i = 1; i < last; ++i) slopes_[i] = Slope(rise(i - 1), rise(i), width(i - 1), width(i));
  if (ends_ == Ends::Loop && last > 1)
    slopes_[0] = slopes_[last] = Slope(rise(last - 1), rise(0), width(last - 1), width(0));
}

double Curve::At(double time) const {
  const double end = keys_.back().time;
  // A loop runs from 0 to the last key's time, and floor serves negative times too: with an end of
  // 2, -0.5 becomes 1.5.
  if (ends_ == Ends::Loop && end > 0) time -= std::floor(time / end) * end;
  if (time <= keys_.front().time) return keys_.front().value;
  if (time >= end) return keys_.back().value;

  // The returns above leave a key on either side, and the strict comparison keeps the width above
  // zero even where keys share a time.
  const auto next = std::upper_bound(keys_.begin(), keys_.end(), time,
                                     [](double moment, const Key& key) { return moment < key.time; });
  const Key &b = *next, &a = *std::prev(next);
  const double width = b.time - a.time, u = Arrive(b.arrival, (time - a.time) / width);
  if (b.arrival == Arrival::Step) return a.value;
  if (b.arrival == Arrival::Linear) return a.value + (b.value - a.value) * u;
  const double slopeA = slopes_[static_cast<std::size_t>(&a - keys_.data())],
               slopeB = slopes_[static_cast<std::size_t>(&b - keys_.data())], rest = 1 - u;
  return (1 + 2 * u) * rest * rest * a.value + u * rest * rest * width * slopeA + u * u * (3 - 2 * u) * b.value -
         u * u * rest * width * slopeB;
}

}  // namespace engine
