#include "game/diy/board/DrawingCanvas.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/draw/Graphics.h"
#include "game/diy/garment/Stroke.h"

namespace game {

using engine::Graphics;
using engine::Rect;
using engine::TargetScope;
using engine::Texture;
using Kind = DrawingMark::Kind;

DrawingCanvas::DrawingCanvas(DrawingHistory& history, float size, int pixels, const engine::Image* lines)
    : history_(history), size_(size) {
  if (lines) {
    art_.emplace(*lines);
    ink_ = std::make_shared<Texture>(art_->Ink());
  }
  engine::RenderTexture::Options options;
  options.depth = false;
  options.wrap = lines ? engine::Wrap::Clamp : engine::Wrap::Repeat;
  picture_ = std::make_shared<engine::RenderTexture>(pixels, pixels, options);
  still_ = std::make_shared<engine::RenderTexture>(pixels, pixels, options);
  copy_.SetInt("_SrcBlend", static_cast<int>(engine::Blend::One));
  copy_.SetInt("_DstBlend", static_cast<int>(engine::Blend::Zero));
}

void DrawingCanvas::Advance(float seconds) {
  bool isMoving = false;
  for (DrawingMark& mark : history_.Active().subspan(std::min(stillCount_, history_.Active().size())))
    if (!mark.IsStill()) mark.Advance(seconds), isMoving = true;
  if (std::exchange(filmed_, history_.Version()) != filmed_ || isMoving) Film();
}

// The ground lies below everything, whenever it was chosen.
engine::Color DrawingCanvas::Ground() const {
  engine::Color ground = art_ ? engine::Color() : engine::Color{0, 0, 0, 0};
  for (const DrawingMark& mark : history_.Active())
    if (mark.kind == Kind::Ground) ground = mark.color;
  return ground;
}

// Marks are always laid down in the same order on the same ground, so what was taken back and done again looks the same
// to the pixel. The newest one may still be in the making.
void DrawingCanvas::Film() {
  const auto marks = history_.Active();
  const bool isSame = stillCount_ <= marks.size() && (stillCount_ == 0 || marks[stillCount_ - 1].number == lastStill_);
  if (!isSame || std::exchange(ground_, Ground()) != ground_) stillCount_ = 0;
  std::size_t still = stillCount_;
  while (still + 1 < marks.size() && marks[still].IsStill()) ++still;
  if (still != stillCount_ || still == 0) DrawStill(still);

  const TargetScope target(picture_.get());
  batch_.Begin(glm::ortho(0.f, size_, 0.f, size_, -1.f, 1.f));
  Fill(*still_, copy_);
  for (const DrawingMark& mark : marks.subspan(still)) Draw(mark);
  if (ink_) Fill(*ink_, paint_);
  batch_.End();
}

void DrawingCanvas::DrawStill(std::size_t count) {
  const TargetScope target(still_.get());
  if (stillCount_ == 0) Graphics::Get().Clear(ground_);
  batch_.Begin(glm::ortho(0.f, size_, 0.f, size_, -1.f, 1.f));
  for (const DrawingMark& mark : history_.Active().subspan(stillCount_, count - stillCount_)) Draw(mark);
  batch_.End();
  stillCount_ = count;
  lastStill_ = count > 0 ? history_.Active()[count - 1].number : 0;
}

void DrawingCanvas::Fill(const Texture& texture, const engine::Material& material) {
  batch_.SetTransform(glm::mat4(1));
  batch_.Quad(texture, {0, 0, size_, size_}, {0, 0, 1, 1}, {}, &material);
}

// ---------------------------------------------------------------- one mark

void DrawingCanvas::Draw(const DrawingMark& mark) {
  if (mark.kind == Kind::Ground) return;
  if (mark.kind == Kind::Area) return DrawArea(mark);
  if (art_) return DrawAt(mark, {0, 0});
  const auto& points = mark.stroke.Points();
  glm::vec2 low(points.front()), high = low;
  for (const glm::vec2 point : points) low = glm::min(low, point), high = glm::max(high, point);
  for (const PaintLine& drip : mark.drips) low.y = std::min(low.y, drip.from.y - drip.length);
  const float reach = mark.size;  // also of a stamp's corners, and of curves that swing out
  const glm::ivec2 from(glm::floor((low - reach) / size_)), to(glm::floor((high + reach) / size_));
  for (int x = from.x; x <= to.x; ++x)
    for (int y = from.y; y <= to.y; ++y) DrawAt(mark, -glm::vec2(x, y) * size_);
}

void DrawingCanvas::DrawAt(const DrawingMark& mark, glm::vec2 corner) {
  const glm::mat4 place = glm::translate(glm::mat4(1), glm::vec3(corner, 0));
  batch_.SetTransform(place);
  const Pen pen{batch_, paint_, 1.2f * size_ / static_cast<float>(picture_->Width())};
  if (mark.kind == Kind::Line) {
    DrawRibbon(pen, mark.stroke.Path(), mark.size, mark.size, mark.color);
    for (const PaintLine& drip : mark.drips) {
      const glm::vec3 way[] = {drip.from, drip.from - glm::vec3(0, drip.length * drip.grown, 0)};
      DrawRibbon(pen, way, drip.startWidth, std::lerp(drip.startWidth, drip.endWidth, drip.grown), mark.color);
    }
  } else if (mark.kind == Kind::Stitches) {
    for (const auto& stitch : Stitches(mark.stroke.Path(), mark.size * 2.4f, mark.size * 1.9f))
      DrawRibbon(pen, stitch, mark.size, mark.size, mark.color);
  } else if (mark.sprite) {
    batch_.SetTransform(
        glm::rotate(glm::translate(place, mark.stroke.Points().back()), glm::radians(mark.angle), {0, 0, 1}));
    batch_.Simple(*mark.sprite, {-mark.size / 2, -mark.size / 2, mark.size, mark.size}, {}, &paint_);
  }
}

void DrawingCanvas::DrawArea(const DrawingMark& mark) {
  auto& shape = shapes_[mark.area];
  if (!shape) {
    Texture::Options options;
    options.format = engine::PixelFormat::Alpha8;
    shape = std::make_unique<Texture>(art_->ShapeOf(mark.area), options);
  }
  const Rect place = art_->PlaceOf(mark.area);
  batch_.SetTransform(glm::mat4(1));
  batch_.Quad(*shape, {place.x * size_, place.y * size_, place.width * size_, place.height * size_}, {0, 0, 1, 1},
              mark.color.WithAlpha(mark.shown), &paint_);
}

}  // namespace game
