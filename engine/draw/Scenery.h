// What stands around the figures of a scene: the picture behind them, and the soft shadows at their feet.
#pragma once

#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace engine {

// Fills the whole view of every camera that sees it, cut where the window has another shape. What is drawn behind the
// subject of the camera's lens stays behind it.
class Backdrop final : public Renderer {
 public:
  std::shared_ptr<Sprite> sprite;
  Color color;
  FIELDS(Backdrop, sprite, color, order, materials_)

  Backdrop() { order = -100; }
  Bounds WorldBounds() const override;
  void Draw(const View& view) override;
};

// Lies on the floor below its object, wherever that moves.
class BlobShadow final : public Renderer {
 public:
  float height = 0;            // of the floor
  glm::vec2 size{.84f, .52f};  // across and along z, in metres
  Color color{.16f, .08f, .16f, .42f};
  FIELDS(BlobShadow, height, size, color, order, materials_)

  BlobShadow() { order = -10; }
  Bounds WorldBounds() const override;
  void Draw(const View& view) override;
};

}  // namespace engine
