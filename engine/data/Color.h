#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

// Straight alpha, 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};

// "#RRGGBB", "#RRGGBBAA" or one of the plain colour names that texts may use; false leaves the colour as it was.
bool ReadColor(std::string_view text, Color& color);

}  // namespace engine
