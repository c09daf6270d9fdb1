// A small picture of solid things on a floor, drawn without graphics hardware.
#pragma once

#include <glm/glm.hpp>
#include <vector>

#include "engine/draw/Image.h"

namespace press {

struct Solid {
  std::vector<glm::vec3> points, normals;
  std::vector<std::uint16_t> triangles;
  glm::vec3 color{1};
};

class Canvas {
 public:
  // Seen from this many degrees around (0: from the front), `height` metres high around the middle.
  Canvas(int width, int height, float degrees, const glm::vec3& middle, float metres);

  void DrawFloor();
  void DrawShadow(const Solid& solid);
  void Draw(const Solid& solid);
  engine::Image Finish() const;

 private:
  glm::vec3 Place(const glm::vec3& point) const;  // pixels, and how far away
  template <class Paint>
  void Fill(const glm::vec3 (&corners)[3], Paint paint);

  int width_, height_;
  glm::vec3 right_, up_, away_, middle_;
  float scale_;
  std::vector<glm::vec3> colors_;
  std::vector<float> depths_;
  std::vector<bool> shaded_;
};

}  // namespace press
