// The typefaces of the game: which letters they have, how wide these are, and their pictures. The interface owns the
// one there is. Chinese, Japanese and Korean letters come from one face for all roles, in the forms of the chosen
// language.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/data/Record.h"

namespace engine {

enum class FontRole : std::uint8_t {
  Title,   // titles, names of labels
  Strong,  // buttons, names, numbers
  Plain,   // running text
  Quiet,   // second lines
};
ENUM_NAMES(FontRole, Title, Strong, Plain, Quiet)

// One letter as a face draws it. Lengths are shares of the type size.
struct Letter {
  std::uint8_t face = 0;
  std::uint32_t glyph = 0;
  std::uint32_t character = 0;  // its place in the text
  float advance = 0;
  glm::vec2 offset{0};
};

// The picture of a letter at a size in pixels: how much of each pixel it covers, rows from the bottom up.
struct LetterPicture {
  int width = 0, height = 0;
  glm::ivec2 corner{0};  // lower left, from the letter's origin
  std::vector<std::uint8_t> cover;
};

class Fonts {
 public:
  explicit Fonts(std::filesystem::path folder);
  ~Fonts();
  Fonts(const Fonts&) = delete;

  // As in the names of the text columns: "ja", "zh_hant". Others leave the forms of the last one.
  void SetLanguage(std::string_view language);
  int Version() const { return version_; }  // texts that were laid out under another one are out of date

  // Appends the letters of text[begin, end), all of one role; the rest of the text is looked at for its company.
  void Shape(std::u32string_view text, std::size_t begin, std::size_t end, FontRole role, std::vector<Letter>& letters);
  float CapHeight(FontRole role);

  // "right" is the part of a pixel by which the letter stands off its whole pixel.
  LetterPicture Draw(std::uint8_t face, std::uint32_t glyph, float pixels, float right);

 private:
  struct Face;
  Face& Open(std::uint8_t face);
  std::uint8_t FaceFor(std::u32string_view text, std::size_t at, FontRole role);

  struct Library;
  std::filesystem::path folder_;
  std::unique_ptr<Library> library_;
  std::vector<std::unique_ptr<Face>> faces_;
  std::uint8_t asian_;
  int version_ = 1;
};

}  // namespace engine
