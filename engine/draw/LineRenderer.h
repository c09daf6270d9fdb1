// A ribbon along points in its object's space, always seen from its broad side. Its material's main texture runs once
// along it; scale the texture for dashes.
#pragma once

#include "engine/draw/Renderer.h"

namespace engine {

class LineRenderer final : public Renderer {
 public:
  std::vector<glm::vec3> points;
  float startWidth = 0.1f, endWidth = 0.1f;
  Color startColor, endColor;
  bool closed = false;  // the last point leads back to the first
  FIELDS(LineRenderer, points, startWidth, endWidth, startColor, endColor, closed, order, materials_)

  Bounds WorldBounds() const override;
  void Draw(const View& view) override;
};

}  // namespace engine
