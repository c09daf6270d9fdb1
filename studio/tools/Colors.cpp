#include "studio/tools/Colors.h"

#include <algorithm>
#include <cmath>

namespace studio {
namespace {

// The place on the colour circle; a grey is at 0.
float Hue(const Color& color) {
  const float most = std::max({color.r, color.g, color.b}), span = most - std::min({color.r, color.g, color.b});
  if (span == 0) return 0;
  const float sixth = most == color.r   ? (color.g - color.b) / span
                      : most == color.g ? 2 + (color.b - color.r) / span
                                        : 4 + (color.r - color.g) / span;
  return sixth < 0 ? sixth / 6 + 1 : sixth / 6;
}

// A pure colour of that hue: each part rises, stays and falls around the circle.
glm::vec3 PureColor(float hue) {
  const glm::vec3 places = glm::fract(glm::vec3(hue) + glm::vec3(1, 2 / 3.f, 1 / 3.f));
  return glm::clamp(glm::abs(places * 6.f - 3.f) - 1.f, 0.f, 1.f);
}

}  // namespace

namespace PavoColorBlend {

Color Multiply(const Color& colorA, const Color& colorB) {
  return {colorA.r * colorB.r, colorA.g * colorB.g, colorA.b * colorB.b, colorA.a * colorB.a};
}

Color Multiply_NoAlpha(const Color& colorA, const Color& colorB) {
  return Multiply(colorA, colorB).WithAlpha(colorA.a);
}

Color ReplaceHue(const Color& color, float hue, const glm::vec3& saturationFix, const glm::vec3& lightFix) {
  float value = std::max({color.r, color.g, color.b});
  float saturation = value == 0 ? 0 : 1 - std::min({color.r, color.g, color.b}) / value;
  if (saturation < saturationFix.x) saturation = saturationFix.z + saturationFix.y * saturation;
  if (value > lightFix.x) value = lightFix.z + lightFix.y * value;
  const glm::vec3 mixed = glm::mix(glm::vec3(1), PureColor(hue), saturation) * value;
  return {mixed.r, mixed.g, mixed.b, 1};
}

Color ReplaceHue(const Color& colorA, const Color& colorB, const glm::vec3& saturationFix, const glm::vec3& lightFix) {
  return ReplaceHue(colorA, Hue(colorB), saturationFix, lightFix);
}

}  // namespace PavoColorBlend

namespace PavoColorConvert {

Color Hsl2Rgb(const glm::vec3& hsl) {
  const float chroma = (1 - std::abs(2 * hsl.z - 1)) * hsl.y;
  const glm::vec3 rgb = (PureColor(hsl.x) - 0.5f) * chroma + hsl.z;
  return {rgb.r, rgb.g, rgb.b, 1};
}

glm::vec3 Rgb2Hsl(const Color& rgb) {
  const float most = std::max({rgb.r, rgb.g, rgb.b}), least = std::min({rgb.r, rgb.g, rgb.b});
  const float lightness = (most + least) / 2;
  if (most == least) return {0, 0, lightness};
  return {Hue(rgb), (most - least) / (1 - std::abs(2 * lightness - 1)), lightness};
}

}  // namespace PavoColorConvert

}  // namespace studio
