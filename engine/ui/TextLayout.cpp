#include "engine/ui/TextLayout.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Unicode.h"

namespace engine {
namespace {

constexpr float tolerance = 0.01f;
constexpr float shrinkStep = 0.02f;

// What an end is worth, in full lines: the end of a group of words makes up for half a line that stays empty.
constexpr float WorthOf(LineEnd end) {
  return end == LineEnd::Good ? 0.6f : end == LineEnd::Fair ? 0 : -2;
}
constexpr float worthOfCompany = 1.5f;  // for the last letter of a paragraph

bool IsBlank(char32_t c) {
  return c == ' ' || c == 0x3000 || c == 0x200B;
}

}  // namespace

void TextLayout::Arrange(Fonts& fonts, std::string_view text, const TextStyle& style, glm::vec2 room) {
  text_ = style.rich ? ParseRichText(text) : PlainText(text);
  for (char32_t& c : text_.characters) c = c == '\t' ? U' ' : c == '\r' ? U'\u200B' : c;
  Shape(fonts, style);
  Fit(style, room);
  if (style.overflow != Overflow::Spill && !Fits(room)) Shorten(fonts, style, room);
  Place(fonts, style, room);
}

void TextLayout::Shape(Fonts& fonts, const TextStyle& style) {
  letters_.clear();
  sizes_.clear();
  for (const Marks& marks : text_.marks) sizes_.push_back(marks.size.value_or(style.size));
  advances_.assign(text_.characters.size(), 0);

  const auto& characters = text_.characters;
  for (std::size_t begin = 0, end; begin < characters.size(); begin = end) {
    end = begin + 1;
    if (characters[begin] == '\n') continue;
    const std::uint16_t mark = text_.markOf[begin];
    while (end < characters.size() && characters[end] != '\n' && text_.markOf[end] == mark) ++end;
    const bool bolder = text_.marks[mark].bold && style.font != FontRole::Title;
    fonts.Shape(characters, begin, end, bolder ? FontRole::Strong : style.font, letters_);
  }
  for (const Letter& letter : letters_)
    advances_[letter.character] += letter.advance * sizes_[text_.markOf[letter.character]];
}

float TextLayout::WidthOf(std::size_t begin, std::size_t end) const {
  while (end > begin && IsBlank(text_.characters[end - 1])) --end;
  float width = 0;
  for (; begin < end; ++begin) width += advances_[begin];
  return width;
}

bool TextLayout::BreakLines(float width, bool withinWords, const TextStyle& style) {
  const std::u32string_view characters = text_.characters;
  lines_.clear();
  const auto add = [&](std::size_t begin, std::size_t end) {
    float size = begin == end ? style.size : 0;
    for (std::size_t i = begin; i < end; ++i) size = std::max(size, sizes_[text_.markOf[i]]);
    lines_.push_back({begin, end, WidthOf(begin, end), size * style.lineHeight});
  };

  bool whole = true;
  std::size_t begin = 0, cut = 0;  // the best place so far where this line may end
  float used = 0, best = 0;
  for (std::size_t i = 0; i < characters.size(); ++i) {
    if (characters[i] == '\n') {
      add(begin, i);
      begin = cut = i + 1;
      used = 0;
      continue;
    }
    const LineEnd end = i > begin ? LineEndBefore(characters, i) : LineEnd::Never;
    if (end != LineEnd::Never) {
      const float worth = used / width + WorthOf(end) - (IsLeftAlone(characters.substr(i)) ? worthOfCompany : 0);
      if (cut == begin || worth >= best) cut = i, best = worth;
    }
    used += advances_[i];
    if (used <= width + tolerance || IsBlank(characters[i])) continue;
    if (cut == begin && withinWords) cut = i;
    if (cut == begin) continue;
    whole = whole && LineEndBefore(characters, cut) != LineEnd::Torn;
    add(begin, cut);
    begin = cut;
    i = cut - 1;
    used = 0;
  }
  add(begin, characters.size());
  return whole;
}

glm::vec2 TextLayout::Measure() const {
  glm::vec2 size(0);
  for (const Line& line : lines_) size = {std::max(size.x, line.width), size.y + line.height};
  return size * share_;
}

bool TextLayout::Fits(glm::vec2 room) const {
  const glm::vec2 size = Measure();
  return size.x <= room.x + tolerance && size.y <= room.y + tolerance;
}

void TextLayout::Fit(const TextStyle& style, glm::vec2 room) {
  share_ = 1;
  if (!style.wrap) {
    BreakLines(endless, false, style);
    const float width = Measure().x;
    if (style.smallest >= 1 || width <= room.x) return;
    share_ = std::max(style.smallest, room.x / width);
    if (!Fits({room.x, endless})) BreakLines(room.x / share_, false, style);  // then it takes a second line
    return;
  }
  for (; share_ > style.smallest; share_ = std::max(style.smallest, share_ - shrinkStep))
    if (BreakLines(room.x / share_, false, style) && Fits(room)) return;
  BreakLines(room.x / share_, true, style);
}

void TextLayout::Shorten(Fonts& fonts, const TextStyle& style, glm::vec2 room) {
  std::size_t kept = 0;
  for (float used = 0; kept < lines_.size(); ++kept) {
    used += lines_[kept].height * share_;
    if (kept > 0 && used > room.y + tolerance) break;
  }
  const std::size_t begin = lines_[kept - 1].begin;
  std::size_t end = lines_[kept - 1].end;
  const float dots = style.overflow == Overflow::Dots ? style.size : 0;
  while (end > begin && (WidthOf(begin, end) + dots) * share_ > room.x) --end;
  while (end > begin && IsBlank(text_.characters[end - 1])) --end;
  text_.characters.resize(end);
  text_.markOf.resize(end);
  if (style.overflow == Overflow::Dots) {
    text_.characters.push_back(U'…');
    text_.markOf.push_back(end > 0 ? text_.markOf[end - 1] : 0);
  }
  Shape(fonts, style);
  // What shrank as far as it may has a second line, too.
  BreakLines(style.wrap || share_ < 1 ? room.x / share_ : endless, true, style);
}

void TextLayout::Place(Fonts& fonts, const TextStyle& style, glm::vec2 room) {
  // 0 at the left or top, 1 at the right or bottom.
  const float across = static_cast<float>(static_cast<int>(style.align) % 3) / 2;
  const float down = static_cast<float>(static_cast<int>(style.align) / 3) / 2;
  const float capHeight = fonts.CapHeight(style.font) * style.size * share_;

  size_ = Measure();
  float top = room.y - (room.y - size_.y) * down;
  placed_.clear();
  placed_.reserve(letters_.size());
  auto letter = letters_.begin();
  for (Line& line : lines_) {
    line.width *= share_;
    line.height *= share_;
    line.left = (room.x - line.width) * across;
    line.middle = top - line.height / 2;
    line.base = line.middle - capHeight / 2;  // capitals stand in the middle: that is what the eye measures
    top -= line.height;
    float x = line.left;
    for (; letter != letters_.end() && letter->character < line.end; ++letter) {
      const std::uint16_t mark = text_.markOf[letter->character];
      const float size = sizes_[mark] * share_;
      placed_.push_back({glm::vec2(x, line.base) + letter->offset * size, size, letter->glyph, letter->face, mark});
      x += letter->advance * size;
    }
  }
}

std::size_t TextLayout::LineOf(std::size_t character) const {
  std::size_t line = 0;
  while (line + 1 < lines_.size() && lines_[line + 1].begin <= character) ++line;
  return line;
}

float TextLayout::LeftOf(std::size_t character) const {
  const Line& line = lines_[LineOf(character)];
  float left = line.left;
  for (std::size_t i = line.begin; i < std::min(character, line.end); ++i) left += advances_[i] * share_;
  return left;
}

std::size_t TextLayout::CharacterAt(glm::vec2 point) const {
  const auto below = std::ranges::find_if(lines_, [&](const Line& l) { return point.y >= l.middle - l.height / 2; });
  const Line& line = below == lines_.end() ? lines_.back() : *below;
  float left = line.left;
  for (std::size_t i = line.begin; i < line.end; ++i) {
    const float width = advances_[i] * share_;
    if (point.x < left + width / 2) return i;
    left += width;
  }
  return line.end;
}

}  // namespace engine
