// A flat picture in the world, a hundred canvas units to the metre, about its object's place.
#pragma once

#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace engine {

class SpriteRenderer final : public Renderer {
 public:
  static constexpr float unitsPerMetre = 100;

  std::shared_ptr<Sprite> sprite;
  Color color;
  glm::vec2 tiles{1};  // how often it is repeated to the right and upwards
  FIELDS(SpriteRenderer, sprite, color, tiles, order, materials_)

  glm::vec2 Size() const;  // in metres, before the object's scale
  Bounds WorldBounds() const override;
  void Draw(const View& view) override;
};

}  // namespace engine
