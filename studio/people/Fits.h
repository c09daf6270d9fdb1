// What a garment hides of others below it, so that nothing pokes through.
#pragma once

#include <cstdint>
#include <string_view>

namespace studio {

// The parts of `other` that are hidden while `worn` is worn over it: a bit each, the first for mat_001. Garments that
// players designed never hide each other.
std::uint32_t HiddenBelow(std::string_view worn, std::string_view other);

}  // namespace studio
