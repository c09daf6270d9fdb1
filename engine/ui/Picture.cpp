/*
 * Decides how a picture fills its rectangle and hands the result to the brush's batch as quads.
 * TakeChanges compares the look with the copy kept from the last call; colour and material are not
 * in that look, so it does not notice a change to them alone.
 */
#include "engine/ui/Picture.h"

#include "engine/draw/Graphics.h"
#include "engine/object/SceneObject.h"

namespace engine {
namespace {

template <class Look>
bool Take(std::optional<Look>& seen, const Look& now) {
  // An empty seen equals no look, so the first call answers true.
  if (seen == now) return false;
  seen = now;
  return true;
}

// An area of 200 by 100 and a wanted 50 by 50 give the ratios 4 and 2: fitting yields 100 by 100,
// covering 200 by 200, both about the area's centre.
Rect WithAspect(const Rect& area, glm::vec2 wanted, bool covers) {
  if (wanted.x <= 0 || wanted.y <= 0) return area;
  const auto [least, most] = std::minmax({area.width / wanted.x, area.height / wanted.y});
  const glm::vec2 size = wanted * (covers ? most : least);
  return Rect::Between(area.Center() - size * 0.5f, area.Center() + size * 0.5f);
}

}  // namespace

bool Picture::TakeChanges() {
  // The type is spelled out because deduction would find both Picture and PictureLook.
  return Take<PictureLook>(seen_, *this);
}

void Picture::FitToSprite() {
  if (sprite) Object().AddPane().SetSize(sprite->VisibleSize());
}

void Picture::Draw(const Brush& brush) {
  const auto& [graphic, toWorld, area, color, material, scope] = brush.item;
  if (!sprite) {
    brush.batch.Quad(*Graphics::Get().White(), area, {0, 0, 1, 1}, color, material);
    return;
  }
  // With both flags set, covers wins.
  const Rect place = keepsAspect || covers ? WithAspect(area, sprite->VisibleSize(), covers) : area;
  switch (kind) {
    case PictureKind::Sliced:
      return brush.batch.Sliced(*sprite, place, color, material);
    case PictureKind::Simple:
      return brush.batch.Simple(*sprite, place, color, material);
    case PictureKind::Tiled:
      return brush.batch.Tiled(*sprite, place, color, material);
    case PictureKind::Filled:
      return brush.batch.Filled(*sprite, place, color, {fillKind, fillOrigin, clockwise, fill}, material);
  }
}

bool RawPicture::TakeChanges() {
  return Take<RawPictureLook>(seen_, *this);
}

void RawPicture::Draw(const Brush& brush) {
  if (texture) brush.batch.Quad(*texture, brush.item.area, uv, brush.item.color, brush.item.material);
}

}  // namespace engine
