/*
 * Turns UTF-8 text into characters plus an index for each into a list of distinct marks, whose
 * entry 0 is plain text. ParseRichText keeps a stack of open tags, sums it after each tag that
 * opens or closes, and gives that sum to the characters that follow. PlainText skips the tags and
 * leaves every index at 0.
 */
#include "engine/ui/RichText.h"

#include <algorithm>
#include <charconv>

#include "engine/ui/Unicode.h"

namespace engine {
namespace {

struct Tag {
  std::string_view name;
  Marks marks;  // what it adds
};

// What stands between < and >, if it opens something that we know.
std::optional<Tag> ReadTag(std::string_view inside) {
  Tag tag{inside.substr(0, inside.find('=')), {}};
  // The limit matters for a tag without "=": for "b" the value would begin at 2, past the end, and
  // substr would throw.
  const std::string_view value = inside.substr(std::min(inside.size(), tag.name.size() + 1));
  if (inside == "b") {
    tag.marks.bold = true;
  } else if (inside == "i") {
    tag.marks.italic = true;
  } else if (tag.name == "color") {
    if (!ReadColor(value, tag.marks.color.emplace())) return std::nullopt;
  } else if (tag.name == "size") {
    const char* end = value.data() + value.size();
    const auto read = std::from_chars(value.data(), end, tag.marks.size.emplace());
    // The number must reach the end of the value, so "30px" is no size and the whole tag shows as
    // text.
    if (read.ec != std::errc() || read.ptr != end || *tag.marks.size < 1 || *tag.marks.size > 500) return std::nullopt;
  } else {
    return std::nullopt;
  }
  return tag;
}

Marks Sum(const std::vector<Tag>& open) {
  Marks all;
  for (const Tag& tag : open) {
    // Later tags are the inner ones, so their colour and size replace those further out.
    if (tag.marks.color) all.color = tag.marks.color;
    if (tag.marks.size) all.size = tag.marks.size;
    all.bold |= tag.marks.bold;
    all.italic |= tag.marks.italic;
  }
  return all;
}

}  // namespace

RichText PlainText(std::string_view text) {
  RichText plain{DecodeUtf8(text), {{}}, {}};
  plain.markOf.resize(plain.characters.size());
  return plain;
}

RichText ParseRichText(std::string_view text) {
  RichText rich{{}, {{}}, {}};
  std::vector<Tag> open;
  std::uint16_t current = 0;
  const auto add = [&](std::string_view part) {
    rich.characters += DecodeUtf8(part);
    rich.markOf.resize(rich.characters.size(), current);
  };
  while (!text.empty()) {
    const std::size_t begin = std::min(text.find('<'), text.size());
    add(text.substr(0, begin));
    text.remove_prefix(begin);
    if (text.empty()) break;

    // Without a ">" the rest of the text is taken, which makes the sum below one too large and
    // whole false.
    const std::string_view inside = text.substr(1, text.find('>') - 1);
    const bool whole = inside.size() + 2 <= text.size();
    if (whole && inside.starts_with('/')) {
      // Searched from the innermost tag outwards. Only the tag found is erased, so in
      // "<b><i>x</b>y" the y stays italic.
      const auto last =
          std::find_if(open.rbegin(), open.rend(), [&](const Tag& t) { return t.name == inside.substr(1); });
      if (last == open.rend()) {
        // Only the "<" is put out, so that a real tag later in the same stretch is still found, as
        // the <i> in "a < b <i>".
        add(text.substr(0, 1));
        text.remove_prefix(1);
        continue;
      }
      open.erase(std::next(last).base());
    } else if (auto tag = whole ? ReadTag(inside) : std::nullopt) {
      open.push_back(std::move(*tag));
    } else {
      add(text.substr(0, 1));
      text.remove_prefix(1);
      continue;
    }
    text.remove_prefix(inside.size() + 2);
    const Marks marks = Sum(open);
    const auto known = std::ranges::find(rich.marks, marks);
    // When the marks are new, this is the index that push_back is about to fill; it is taken first
    // because push_back may invalidate the iterator.
    current = static_cast<std::uint16_t>(known - rich.marks.begin());
    if (known == rich.marks.end()) rich.marks.push_back(marks);
  }
  return rich;
}

}  // namespace engine
