// Lines as a pen leaves them on paper: with round ends and soft edges.
#pragma once

#include "engine/draw/Batch.h"
#include "game/Fwd.h"

namespace game {

struct Pen {
  engine::Batch& batch;
  const engine::Material& material;  // one for a whole line: else the batch would part its core from its edges
  float soft;                        // over which edges fade
};

void DrawRibbon(const Pen& pen, std::span<const glm::vec3> path, float startWidth, float endWidth,
                const engine::Color& color);

// What lies on top of the cloth when the path is sewn.
std::vector<std::vector<glm::vec3>> Stitches(std::span<const glm::vec3> path, float length, float gap);

}  // namespace game
