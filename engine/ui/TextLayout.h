// Where each letter of a text stands within its room: lines, alignment, shrinking, marks. In canvas units, from the
// room's lower left corner.
#pragma once

#include <string_view>
#include <vector>

#include "engine/ui/Fonts.h"
#include "engine/ui/RichText.h"

namespace engine {

enum class Align : std::uint8_t { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
ENUM_NAMES(Align, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

// What becomes of a text that does not fit even when it was shrunk.
enum class Overflow : std::uint8_t {
  Spill,
  Cut,   // ends with the last letter that has room
  Dots,  // the same, and shows it
};
ENUM_NAMES(Overflow, Spill, Cut, Dots)

struct TextStyle {
  FontRole font = FontRole::Plain;
  float size = 24;
  Align align = Align::Center;
  Overflow overflow = Overflow::Spill;
  bool wrap = true;         // without it lines end only where the text says so
  bool rich = true;         // whether marks are read
  float smallest = 1;       // the share of its size to which it may shrink: 0.8 is our rule
  float lineHeight = 1.4f;  // in type sizes
  FIELDS(TextStyle, font, size, align, overflow, wrap, rich, smallest, lineHeight)
  bool operator==(const TextStyle&) const = default;
};

class TextLayout {
 public:
  static constexpr float endless = 1e6f;

  struct Placed {
    glm::vec2 at;  // the letter's origin on the base line
    float size;
    std::uint32_t glyph;
    std::uint8_t face;
    std::uint16_t mark;
  };
  struct Line {
    std::size_t begin = 0, end = 0;  // characters, without the break after them
    float width = 0, height = 0;     // the width without blanks at its end
    float left = 0, base = 0, middle = 0;
  };

  void Arrange(Fonts& fonts, std::string_view text, const TextStyle& style, glm::vec2 room);

  const std::vector<Placed>& Letters() const { return placed_; }
  const std::vector<Marks>& AllMarks() const { return text_.marks; }
  const std::vector<Line>& Lines() const { return lines_; }
  glm::vec2 Size() const { return size_; }  // what the lines take
  float Share() const { return share_; }

  // For carets: the line and distance of a character, and the character nearest to a point.
  std::size_t LineOf(std::size_t character) const;
  float LeftOf(std::size_t character) const;
  std::size_t CharacterAt(glm::vec2 point) const;

 private:
  void Shape(Fonts& fonts, const TextStyle& style);
  bool BreakLines(float width, bool withinWords, const TextStyle& style);  // whether all words stayed whole
  void Fit(const TextStyle& style, glm::vec2 room);
  glm::vec2 Measure() const;
  bool Fits(glm::vec2 room) const;
  void Shorten(Fonts& fonts, const TextStyle& style, glm::vec2 room);
  void Place(Fonts& fonts, const TextStyle& style, glm::vec2 room);
  float WidthOf(std::size_t begin, std::size_t end) const;

  RichText text_;
  std::vector<Letter> letters_;
  std::vector<float> sizes_;     // of each mark
  std::vector<float> advances_;  // of each character, before shrinking
  std::vector<Line> lines_;
  std::vector<Placed> placed_;
  glm::vec2 size_{0};
  float share_ = 1;
};

}  // namespace engine
