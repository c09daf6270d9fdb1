// Which of the 32 layers of objects count. Content writes a list of their names.
#pragma once

#include <cstdint>

#include "engine/data/Record.h"

namespace engine {

struct LayerMask {
  std::uint32_t bits = ~0u;

  constexpr bool Has(int layer) const { return (bits >> layer & 1) != 0; }
  static constexpr LayerMask Only(int layer) { return {1u << layer}; }
  constexpr LayerMask Without(int layer) const { return {bits & ~(1u << layer)}; }
  constexpr bool operator==(const LayerMask&) const = default;
};

template <>
struct TypeOf<LayerMask> {
  static void Read(LayerMask& to, const Json& from, Reading& reading);
  static Json Write(const LayerMask& from) { return static_cast<std::int64_t>(from.bits); }
};

}  // namespace engine
