#include "framework/util/Colors.h"

#include <fmt/core.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/draw/Texture.h"

namespace framework::ColorUtils {
namespace {

int Step(float channel) {
  return static_cast<int>(channel * 255);
}

// How light the eye takes it to be.
float Light(const Color& color) {
  return 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
}

Color Gray(float light, const Color& color) {
  const int gray = Step(light);
  return FromArgb(Step(color.a), gray, gray, gray);
}

// Of channels that are equally strong the last one decides.
double Hue(int red, int green, int blue, int most, int least) {
  if (most == least) return 0;
  const double span = most - least;
  const double hue = most == blue    ? 4 + (red - green) / span
                     : most == green ? 2 + (blue - red) / span
                                     : 6 + (green - blue) / span;
  return hue > 6 ? (hue - 6) * 60 : hue * 60;
}

}  // namespace

std::string ColorToHex(const Color& color, bool alpha) {
  const std::string text = fmt::format("{:02X}{:02X}{:02X}", Step(color.r), Step(color.g), Step(color.b));
  return alpha ? text + fmt::format("{:02X}", Step(color.a)) : text;
}

std::string ToHex(const Color& color, bool alpha) {
  const engine::Pixel pixel = engine::ToPixel(color);
  const std::string text = fmt::format("{:02X}{:02X}{:02X}", pixel.r, pixel.g, pixel.b);
  return alpha ? text + fmt::format("{:02X}", pixel.a) : text;
}

Color HexToColor(std::string_view text) {
  Color color;
  if (!engine::ReadColor("#" + std::string(text), color))
    throw std::invalid_argument(fmt::format("\"{}\" is no colour", text));
  return color;
}

Color FromArgb(int alpha, int red, int green, int blue) {
  const auto part = [](int step) { return static_cast<float>(step) / 255.f; };
  return {part(red), part(green), part(blue), part(alpha)};
}

HSV ColorToHSV(const Color& color) {
  const int red = Step(color.r), green = Step(color.g), blue = Step(color.b);
  const auto [least, most] = std::minmax({red, green, blue});
  return {Hue(red, green, blue, most, least), most == 0 ? 0 : 1 - static_cast<double>(least) / most, most / 255.0};
}

Color ColorFromHSV(double hue, double saturation, double value) {
  const double sixths = hue / 60, whole = std::floor(sixths), rest = sixths - whole;
  const auto step = [value](double share) { return static_cast<int>(std::nearbyint(value * 255 * share)); };
  const int most = step(1), least = step(1 - saturation);
  const int falling = step(1 - rest * saturation), rising = step(1 - (1 - rest) * saturation);
  switch (static_cast<int>(whole) % 6) {
    case 0:
      return FromArgb(255, most, rising, least);
    case 1:
      return FromArgb(255, falling, most, least);
    case 2:
      return FromArgb(255, least, most, rising);
    case 3:
      return FromArgb(255, least, falling, most);
    case 4:
      return FromArgb(255, rising, least, most);
    default:
      return FromArgb(255, most, least, falling);
  }
}

Color RGB2GRAY(const Color& color) {
  return Gray(Light(color) * 0.3f + 0.42000002f, color);
}

Color RGB2GRAYBlack(const Color& color) {
  return Gray((Light(color) * 0.3f + 0.35f) * 0.5f, color);
}

Color Opposite(const Color& color) {
  return FromArgb(Step(color.a), 255 - Step(color.r), 255 - Step(color.g), 255 - Step(color.b));
}

void SetTextureColor(engine::Texture& texture, const Color& color) {
  std::ranges::fill(texture.Pixels().Pixels(), engine::ToPixel(color));
}

}  // namespace framework::ColorUtils
