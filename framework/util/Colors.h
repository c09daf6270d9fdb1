// Colours as hexadecimal text, as hue, saturation and value, and as greys. They count in 256 steps a channel.
#pragma once

#include <string>
#include <string_view>

#include "engine/data/Color.h"

namespace engine {
class Texture;
}

namespace framework::ColorUtils {

using engine::Color;

struct HSV {
  double hue = 0;  // degrees; a pure red is at 360
  double saturation = 0, value = 0;
};

std::string ColorToHex(const Color& color, bool alpha = false);  // "FF0000", without a mark in front
std::string ToHex(const Color& color, bool alpha = true);        // the same to the nearest step
Color HexToColor(std::string_view text);                         // throws std::invalid_argument for what is none
Color FromArgb(int alpha, int red, int green, int blue);

HSV ColorToHSV(const Color& color);
Color ColorFromHSV(double hue, double saturation, double value);

Color RGB2GRAY(const Color& color);       // softened
Color RGB2GRAYBlack(const Color& color);  // darkened
Color Opposite(const Color& color);

void SetTextureColor(engine::Texture& texture, const Color& color);  // seen after its Upload

}  // namespace framework::ColorUtils
