// Small helpers for lists and texts that the standard library lacks.
#pragma once

#include <cassert>
#include <string>
#include <string_view>

#include "engine/device/Random.h"

namespace framework {

template <class List>
auto& GetRandomItem(List& list, engine::Random& random) {  // which must have one
  assert(!list.empty());
  return list[random.Integer(0, static_cast<int>(list.size()))];
}

// For log lines: what is too long ends in "... TRUNCATED".
inline std::string SSubstring(std::string_view text, std::size_t maxSize) {
  return text.size() <= maxSize ? std::string(text) : std::string(text.substr(0, maxSize)) + "... TRUNCATED";
}

}  // namespace framework
