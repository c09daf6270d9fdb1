// A line as a finger draws it: smooth, with round ends. It can lie on a canvas of a garment or anywhere else.
#pragma once

#include "engine/draw/LineRenderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "game/Fwd.h"

namespace game {

// Cubic curves through all points, as a list of points that is dense where they bend.
std::vector<glm::vec3> Smooth(std::span<const glm::vec3> points);

class DIYCanvasLine : public Component {
 public:
  float pointSpacing = 1.5f;  // a finger that hardly moves adds nothing; the first two points always count

  void Init(float width, const engine::Color& color);
  bool AddPoint(const glm::vec3& point);  // whether it counted

 private:
  Ref<engine::SpriteRenderer> AddDot();

  std::vector<glm::vec3> points_;
  float width_ = 1;
  engine::Color color_;
  Ref<engine::LineRenderer> line_;
  Ref<engine::SpriteRenderer> startDot_, endDot_;
};

}  // namespace game
