// Colours mixed and taken apart. Hue, saturation, value and lightness go from 0 to 1.
#pragma once

#include <glm/glm.hpp>

#include "engine/data/Color.h"

namespace studio {

using engine::Color;
using SimpleColor = Color;  // as saved designs call it

namespace PavoColorBlend {

using BlendAlgorithm = Color(const Color& base, const Color& blend);

Color Multiply(const Color& colorA, const Color& colorB);
Color Multiply_NoAlpha(const Color& colorA, const Color& colorB);  // the alpha of the first

// The colour in another hue. Pale colours can be made stronger and light ones darker first: saturation below x becomes
// z + y * saturation, value above x becomes z + y * value.
inline constexpr glm::vec3 noSaturationFix{0, 1, 0}, noLightFix{1, 1, 0};
Color ReplaceHue(const Color& color, float hue, const glm::vec3& saturationFix = noSaturationFix,
                 const glm::vec3& lightFix = noLightFix);
Color ReplaceHue(const Color& colorA, const Color& colorB, const glm::vec3& saturationFix = noSaturationFix,
                 const glm::vec3& lightFix = noLightFix);

}  // namespace PavoColorBlend

namespace PavoColorConvert {

Color Hsl2Rgb(const glm::vec3& hsl);
glm::vec3 Rgb2Hsl(const Color& rgb);

}  // namespace PavoColorConvert

}  // namespace studio
