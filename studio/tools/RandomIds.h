// Draws numbers from 0 on in random order, each once a round, and never the same twice in a row.
#pragma once

#include <numeric>
#include <vector>

#include "engine/device/Random.h"

namespace studio {

class PavoRandomIdGenerator {
 public:
  PavoRandomIdGenerator(engine::Random& random, int count) : random_(random), ids_(std::max(count, 0)) {
    std::iota(ids_.begin(), ids_.end(), 0);
  }

  int Count() const { return static_cast<int>(ids_.size()); }
  void Reset() { left_ = Count(); }  // the last one may come again

  int RandomId() {  // -1 when there is none
    if (ids_.empty()) return -1;
    if (left_ <= 0) left_ = std::max(1, Count() - 1);  // all but the one that came last
    // Those still to come lie in front; what was drawn changes places with the last of them.
    std::swap(ids_[random_.Integer(0, left_)], ids_[left_ - 1]);
    const int drawn = ids_[--left_];
    if (left_ == 0) std::swap(ids_.front(), ids_.back());
    return drawn;
  }

 private:
  engine::Random& random_;
  std::vector<int> ids_;
  int left_ = Count();
};

}  // namespace studio
