#include "engine/draw/SpriteRenderer.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/draw/Batch.h"
#include "engine/object/SceneObject.h"

namespace engine {

glm::vec2 SpriteRenderer::Size() const {
  return sprite ? sprite->VisibleSize() * tiles / unitsPerMetre : glm::vec2(0);
}

Bounds SpriteRenderer::WorldBounds() const {
  const glm::vec3 half(Size() / 2.f, 0);
  return Bounds{-half, half}.Moved(GetTransform().Matrix());
}

void SpriteRenderer::Draw(const View& view) {
  if (!sprite || color.a <= 0) return;
  const Material* own = MaterialAt(0);
  const Material* material = own ? own : view.flat;
  view.batch.SetTransform(glm::scale(GetTransform().Matrix(), glm::vec3(1 / unitsPerMetre)));
  const glm::vec2 size = Size() * unitsPerMetre;
  const Rect place = Rect::Between(-size / 2.f, size / 2.f);
  if (tiles == glm::vec2(1)) {
    view.batch.Simple(*sprite, place, color, material);
  } else {
    view.batch.Tiled(*sprite, place, color, material);
  }
}

}  // namespace engine
