#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

// Straight alpha, 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

  // For mixing: a + (b - a) * share.
  friend Color operator+(const Color& x, const Color& y) { return {x.r + y.r, x.g + y.g, x.b + y.b, x.a + y.a}; }
  friend Color operator-(const Color& x, const Color& y) { return {x.r - y.r, x.g - y.g, x.b - y.b, x.a - y.a}; }
  friend Color operator*(const Color& x, float by) { return {x.r * by, x.g * by, x.b * by, x.a * by}; }
};

// "#RRGGBB", "#RRGGBBAA" or one of the plain colour names that texts may use; false leaves the colour as it was.
bool ReadColor(std::string_view text, Color& color);

}  // namespace engine
