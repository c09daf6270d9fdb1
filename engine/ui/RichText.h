// Marks within a text: <color=red>, <color=#F0487D>, <size=30>, <b>, <i>, nested as wanted, each closed by </color> and
// so on. What is no known mark shows as it stands.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Color.h"

namespace engine {

struct Marks {
  std::optional<Color> color;
  std::optional<float> size;
  bool bold = false, italic = false;
  bool operator==(const Marks&) const = default;
};

struct RichText {
  std::u32string characters;
  std::vector<Marks> marks;           // the first is that of plain text
  std::vector<std::uint16_t> markOf;  // for each character
};

RichText ParseRichText(std::string_view text);
RichText PlainText(std::string_view text);

}  // namespace engine
