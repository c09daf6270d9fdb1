// Values as texts and back, and pictures that fit a rectangle.
#pragma once

#include "engine/data/Color.h"
#include "engine/data/Rect.h"
#include "engine/device/Clock.h"
#include "engine/device/Device.h"
#include "engine/ui/Picture.h"
#include "studio/Fwd.h"

namespace studio::PZTool {

using engine::Color;

inline Color Color255To1(const Color& color) {
  return {color.r / 255, color.g / 255, color.b / 255, color.a / 255};
}
Color Color1To255(const Color& color);            // whole numbers, halves to the even neighbour
bool ColorEqual(const Color& a, const Color& b);  // as far as an eye can tell; alpha does not count

std::string ColorToString(const Color& color);  // RRGGBBAA
Color StringToColor(std::string_view text);     // that, or RRGGBB; else white

glm::vec3 CreateVecotr3(std::string_view text);  // "(1, 2.5, 3)"; else zero
std::string Vector3ToString(const glm::vec3& vector);

// Seconds since 1970, both in local time.
std::int64_t ConvertDateTime(engine::DateTime time);
engine::DateTime StringConverToDateTime(std::string_view seconds);  // 1970 for what is no number
std::string DateToStirng(engine::DateTime time);                    // 2026-1-9 7:05:00 is "2026-1-9 7:5:0"
inline std::string RecordCurTime(const engine::WallClock& clock) {
  return std::to_string(ConvertDateTime(clock.Local()));
}

std::string RankSuffix(int rank);  // 1st, 2nd, 3rd, 11th, 111th, 121st

inline bool IsLowDevice(const engine::Device& device) {
  return device.MemoryMegabytes() < 600;
}

// The part of a picture of that size that fills a rectangle, from its middle: shares for RawPicture::uv.
engine::Rect AutoAdaptImage(glm::vec2 rectangle, glm::vec2 picture);
std::shared_ptr<engine::Sprite> GetSprite(const std::filesystem::path& file);  // null when it cannot be read
// Shows a file, as large as it fits into the size.
bool SetImageSprite(engine::Picture& image, const std::filesystem::path& file, glm::vec2 size);

}  // namespace studio::PZTool

namespace studio::PZDark {

inline void SetImage(engine::Graphic& image, int value) {  // from 0, black, to 255, as it is
  const float grey = static_cast<float>(value) / 255;
  image.color = {grey, grey, grey, image.color.a};
}

}  // namespace studio::PZDark
