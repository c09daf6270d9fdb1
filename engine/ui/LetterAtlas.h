// The pictures of all letters in use, side by side on a few textures, each at the size in pixels at which it shows.
#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/data/Rect.h"
#include "engine/ui/Fonts.h"

namespace engine {

class Texture;

class LetterAtlas {
 public:
  struct Entry {
    const Texture* page = nullptr;  // none for blanks
    Rect uv;
    glm::vec2 corner{0}, size{0};  // in pixels, from the letter's origin
  };

  explicit LetterAtlas(Fonts& fonts);
  ~LetterAtlas();

  static constexpr float largest = 400;  // in pixels; larger letters are stretched
  // Into how many places a pixel is divided: letters of this size stand on one of them.
  static int Steps(float pixels) { return pixels < 40 ? 4 : 1; }

  // "right" is how far the letter's origin stands off a whole pixel.
  const Entry& Find(std::uint8_t face, std::uint32_t glyph, float pixels, float right);
  void Upload();  // what was found since the last time, before it is drawn

  // Between frames: starts anew when old sizes fill too much. Whatever was drawn before is then out of date.
  void Tidy();
  int Version() const { return version_; }

 private:
  struct Page;
  Rect Take(int width, int height);  // room on the last page, in pixels

  Fonts& fonts_;
  std::unordered_map<std::uint64_t, Entry> entries_;
  std::vector<std::unique_ptr<Page>> pages_;
  int version_ = 0;
};

}  // namespace engine
