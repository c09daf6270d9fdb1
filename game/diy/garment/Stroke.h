// Lines as a finger draws them: smooth, with round ends and soft edges. They lie on a canvas of a garment or on paper.
#pragma once

#include "engine/draw/Batch.h"
#include "engine/draw/Renderer.h"
#include "game/Fwd.h"

namespace game {

// The way of a finger. As it grows, only its end is made anew.
class Stroke {
 public:
  Stroke() = default;
  Stroke(std::initializer_list<glm::vec3> points) {
    for (const glm::vec3& point : points) Add(point);
  }

  void Add(const glm::vec3& point);
  const std::vector<glm::vec3>& Points() const { return points_; }
  const std::vector<glm::vec3>& Path() const { return path_; }  // through all of them, dense where it bends

 private:
  void Lead(std::size_t from);

  std::vector<glm::vec3> points_, path_;
  std::size_t settled_ = 0;  // as much of the path no longer changes
};

struct Pen {
  engine::Batch& batch;
  const engine::Material& material;  // one for a whole line: else the batch would part its core from its edges
  float soft;                        // over which edges fade
  float rim = 1;                     // how light it is there: thick paint is darker
};

void DrawRibbon(const Pen& pen, std::span<const glm::vec3> path, float startWidth, float endWidth,
                const engine::Color& color);

// What lies on top of the cloth when the path is sewn.
std::vector<std::vector<glm::vec3>> Stitches(std::span<const glm::vec3> path, float length, float gap);

// A line of paint on a garment's canvas.
class DIYCanvasLine final : public engine::Renderer {
 public:
  float width = 1;
  engine::Color color;

  bool AddPoint(const glm::vec3& point);  // whether it counted: a finger that hardly moves adds nothing
  engine::Bounds WorldBounds() const override;
  void Draw(const engine::View& view) override;

 private:
  Stroke stroke_;
  engine::Material paint_{"sprite"};
};

}  // namespace game
