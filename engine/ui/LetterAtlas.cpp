/*
 * Packs pictures of letters into texture pages and remembers where each one lies. Find() answers
 * from its table or has Fonts draw the letter, gets room from Take() and writes the pixels into
 * the page; Upload() has to run before that page is drawn. Tidy() drops all pages once there are
 * more than four and raises the version, so entries and page pointers mustn't be kept past it.
 */
#include "engine/ui/LetterAtlas.h"

#include <cmath>

#include "engine/draw/Texture.h"

namespace engine {
namespace {

constexpr int pageSize = 1024;
constexpr std::size_t mostPages = 4;
constexpr int gap = 1;  // so that no letter shines into its neighbour

}  // namespace

struct LetterAtlas::Page {
  Texture texture{Image(pageSize, pageSize, {255, 255, 255, 0}), {.format = PixelFormat::Alpha8}};
  int x = gap, y = gap, rowHeight = 0;
  // A low end above the high one means that nothing waits.
  int dirtyLow = pageSize, dirtyHigh = 0;  // rows not uploaded yet
};

LetterAtlas::LetterAtlas(Fonts& fonts) : fonts_(fonts) {}
LetterAtlas::~LetterAtlas() = default;

Rect LetterAtlas::Take(int width, int height) {
  if (!pages_.empty()) {
    Page& page = *pages_.back();
    // Letters stand in rows as high as their tallest. At x 1000 a width of 30 would reach 1031
    // with its gap, so a new row begins; after a row of height 20 at y 1 it lies at y 22.
    if (page.x + width + gap > pageSize) {
      page.x = gap;
      page.y += page.rowHeight + gap;
      page.rowHeight = 0;
    }
  }
  // Earlier pages aren't tried again, so the place is on the last one, where Find() looks for it.
  if (pages_.empty() || pages_.back()->y + height + gap > pageSize) pages_.push_back(std::make_unique<Page>());
  Page& page = *pages_.back();
  const Rect place(static_cast<float>(page.x), static_cast<float>(page.y), static_cast<float>(width),
                   static_cast<float>(height));
  page.x += width + gap;
  page.rowHeight = std::max(page.rowHeight, height);
  return place;
}

const LetterAtlas::Entry& LetterAtlas::Find(std::uint8_t face, std::uint32_t glyph, float pixels, float right) {
  const auto step = static_cast<std::uint64_t>(std::lround(right * 4));
  const auto size = static_cast<std::uint64_t>(std::lround(pixels * 64));
  // Sizes are told apart by 1/64 pixel and offsets by quarters: 20.5 pixels become 1312, and
  // offsets of 0.25 and 0.26 share step 1. The parts stay separate as long as face is below 16.
  const std::uint64_t key = glyph | step << 32 | static_cast<std::uint64_t>(face) << 36 | size << 40;
  const auto [found, added] = entries_.try_emplace(key);
  Entry& entry = found->second;
  if (!added) return entry;

  const LetterPicture picture = fonts_.Draw(face, glyph, pixels, right);
  // The entry remains in the table without a page, so blanks and letters too large for a page
  // aren't drawn again at each call.
  if (picture.width == 0 || picture.width > pageSize - 2 * gap || picture.height > pageSize - 2 * gap) return entry;
  const Rect place = Take(picture.width, picture.height);
  Page& page = *pages_.back();
  entry = {&page.texture,
           Rect::Between(place.Low() / static_cast<float>(pageSize), place.High() / static_cast<float>(pageSize)),
           picture.corner, place.Size()};
  const int x = static_cast<int>(place.x), y = static_cast<int>(place.y);
  auto& pixelsOfPage = page.texture.Pixels();
  for (int row = 0; row < picture.height; ++row)
    for (int column = 0; column < picture.width; ++column)
      pixelsOfPage.At(x + column, y + row) = {255, 255, 255, picture.cover[row * picture.width + column]};
  page.dirtyLow = std::min(page.dirtyLow, y);
  page.dirtyHigh = std::max(page.dirtyHigh, y + picture.height);
  return entry;
}

void LetterAtlas::Upload() {
  for (const auto& page : pages_) {
    if (page->dirtyHigh <= page->dirtyLow) continue;
    // Sends whole rows, from the lowest changed one to the highest.
    page->texture.UploadPart(0, page->dirtyLow, pageSize, page->dirtyHigh - page->dirtyLow);
    page->dirtyLow = pageSize;
    page->dirtyHigh = 0;
  }
}

void LetterAtlas::Tidy() {
  if (pages_.size() <= mostPages) return;
  entries_.clear();
  pages_.clear();
  ++version_;
}

}  // namespace engine
