// Pictures that the press paints by formula: each pixel is asked for its colour.
#pragma once

#include <functional>
#include <glm/glm.hpp>
#include <vector>

#include "engine/draw/Image.h"
#include "press/cast/Surface.h"

namespace press::cast {

struct Picture {
  Picture(int width, int height, glm::vec4 fill = glm::vec4(1))
      : width(width), height(height), pixels(std::size_t(width) * height, fill) {}
  // Both from 0 to 1, from the lower left.
  void Paint(const std::function<glm::vec4(vec2 at, const glm::vec4& old)>& paint);
  glm::vec4& At(int x, int y) { return pixels[std::size_t(y) * width + x]; }

  int width, height;
  std::vector<glm::vec4> pixels;  // rows from below
};

// Lays values of the vertices out over the texture; what is nearer to the viewer wins where a place is used twice.
// The fourth number is 1 where something was laid.
Picture LayOut(int size, const std::vector<vec2>& texture, const Triangles& triangles, const Points& values,
               const std::vector<float>& nearness);

// Lets what was laid out grow over its edges, or filtering would show the ground there.
void Widen(Picture& picture, int pixels);

engine::Image ToImage(const Picture& picture);

}  // namespace press::cast
