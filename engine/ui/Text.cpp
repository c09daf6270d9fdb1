/*
 * Lays out a text, measures it and draws its letters from an atlas. The layout is kept with the
 * input it came from (string, style, room and font version) and arranged again when one of them
 * differs. TakeChanges has its own record of that input, so asking for the layout in between does
 * not hide a change from it. Draw first picks the pixel size of the letters, then refreshes the
 * layout and passes over it once, or twice with a shadow.
 */
#include "engine/ui/Text.h"

#include <array>
#include <cmath>

#include "engine/draw/Batch.h"
#include "engine/frame/World.h"
#include "engine/ui/Interface.h"

namespace engine {
namespace {

constexpr glm::vec2 shadowShift{0, -2};
constexpr float shadowAlpha = 0.35f;
constexpr float slant = 0.2f;  // of italics

}  // namespace

glm::vec2 Text::Room() const {
  const Pane* pane = Object().GetPane();
  return pane ? pane->Size() : glm::vec2(0);
}

bool Text::TakeInput(std::optional<Input>& seen) const {
  const Interface* interface = GetWorld().interface;
  const int version = interface ? interface->fonts.Version() : 0;
  const TextStyle& style = *this;
  if (seen && seen->text == text && seen->style == style && seen->room == Room() && seen->version == version)
    return false;
  seen = {text, style, Room(), version};
  return true;
}

const TextLayout& Text::LaidOut() const {
  // TakeInput comes first because it fills laidOut_. Version 0, which a missing interface also
  // gives, leaves the old layout in place.
  if (TakeInput(laidOut_) && laidOut_->version != 0)
    layout_.Arrange(GetWorld().interface->fonts, text, *this, laidOut_->room);
  return layout_;
}

float Text::PreferredWidth() const {
  if (!GetWorld().interface) return 0;
  // A layout of its own, so that measuring leaves layout_ and its record alone.
  TextLayout free;
  free.Arrange(GetWorld().interface->fonts, text, *this, glm::vec2(TextLayout::endless));
  return std::ceil(free.Size().x);
}

float Text::PreferredHeight() const {
  if (!GetWorld().interface) return 0;
  TextLayout free;
  free.Arrange(GetWorld().interface->fonts, text, *this, {Room().x, TextLayout::endless});
  return std::ceil(free.Size().y);
}

bool Text::TakeChanges() {
  // Called before the || so that both records are refreshed; if it were skipped, the same change
  // would be reported again next time.
  const bool changed = TakeInput(seen_);
  return std::exchange(seenShadow_, shadow) != shadow || changed;
}

void Text::Draw(const Brush& brush) {
  // While a text grows or shrinks its letters keep the size at which they rest; new ones in each frame would flicker.
  const bool settled = std::abs(brush.pixels - lastPixels_) < 0.001f * brush.pixels;
  lastPixels_ = brush.pixels;
  if (settled) {
    drawnPixels_ = brush.pixels;
  } else {
    brush.again = true;
    // A text first drawn in the middle of a movement starts with the size at which it will rest.
    if (drawnPixels_ == 0) drawnPixels_ = brush.restPixels;
    // Letters stretched further than this would look coarse. Shrinking keeps the larger ones.
    if (brush.pixels > drawnPixels_ * 1.5f) drawnPixels_ = brush.pixels;
  }
  // Called for its effect: DrawLetters reads layout_ directly.
  LaidOut();
  if (shadow) {
    const Color dark = ink.WithAlpha(shadowAlpha * brush.item.color.a);
    DrawLetters(brush, shadowShift, drawnPixels_, &dark);
  }
  DrawLetters(brush, glm::vec2(0), drawnPixels_, nullptr);
}

void Text::DrawLetters(const Brush& brush, glm::vec2 shift, float pixels, const Color* only) const {
  const auto& [graphic, toWorld, area, color, material, scope] = brush.item;
  LetterAtlas& atlas = brush.interface.letters;
  for (const TextLayout::Placed& letter : layout_.Letters()) {
    const Marks& marks = layout_.AllMarks()[letter.mark];
    // Caps the size asked of the atlas at its largest. The corners are divided by the same scale,
    // so a capped letter keeps its size on the canvas.
    const float scale = std::min(pixels, LetterAtlas::largest / letter.size);
    glm::vec2 at = letter.at + area.Low() + shift;
    float right = 0;
    if (brush.upright && scale == brush.pixels) {  // every letter stands on whole pixels, so that it is sharp
      const glm::vec2 onScreen = brush.toPixels * glm::vec4(at, 0, 1);
      const auto steps = static_cast<float>(LetterAtlas::Steps(letter.size * scale));
      // With 4 steps, 10.3 becomes 10.25: the quad stands on pixel 10 and the atlas is asked for
      // the letter shifted right by 0.25.
      const float x = std::round(onScreen.x * steps) / steps;
      const glm::vec2 whole{std::floor(x), std::round(onScreen.y)};
      right = x - whole.x;
      at += (whole - onScreen) / scale;
    }
    const LetterAtlas::Entry& entry = atlas.Find(letter.face, letter.glyph, letter.size * scale, right);
    if (!entry.page) continue;
    Color tint = only ? *only : color;
    // A marked colour replaces the text's own but still fades with its alpha.
    if (!only && marks.color) tint = marks.color->WithAlpha(marks.color->a * color.a);
    const Rect place = Rect::Between(at + entry.corner / scale, at + (entry.corner + entry.size) / scale);
    if (!marks.italic) {
      brush.batch.Quad(*entry.page, place, entry.uv, tint, material);
      continue;
    }
    const auto corner = [&](glm::vec2 point, glm::vec2 uv) {
      // Leans about the letter's origin: a point 10 above it moves 2 to the right, one below it to
      // the left.
      return Batch::Corner{glm::vec3(point.x + (point.y - at.y) * slant, point.y, 0), uv, tint};
    };
    const std::array corners{
        corner(place.Low(), entry.uv.Low()), corner({place.Right(), place.y}, {entry.uv.Right(), entry.uv.y}),
        corner(place.High(), entry.uv.High()), corner({place.x, place.Top()}, {entry.uv.x, entry.uv.Top()})};
    constexpr std::array<std::uint32_t, 6> indices{0, 1, 2, 0, 2, 3};
    brush.batch.Triangles(*entry.page, corners, indices, material);
  }
}

}  // namespace engine
