// A small window without a screen, for tests that look at pixels.
#pragma once

#include <gtest/gtest.h>

#include <glm/gtc/matrix_transform.hpp>
#include <ostream>

#include "engine/draw/Batch.h"
#include "engine/draw/Graphics.h"
#include "engine/draw/Sprite.h"

namespace engine {

inline std::ostream& operator<<(std::ostream& out, Pixel pixel) {
  return out << '(' << int{pixel.r} << ' ' << int{pixel.g} << ' ' << int{pixel.b} << ' ' << int{pixel.a} << ')';
}

class Drawing : public testing::Test {
 protected:
  static constexpr Pixel black{0, 0, 0, 255}, white{255, 255, 255, 255}, red{255, 0, 0, 255}, green{0, 255, 0, 255},
      blue{0, 0, 255, 255};

  static std::shared_ptr<Texture> Plain(Pixel color) { return std::make_shared<Texture>(Image(1, 1, color)); }

  // Draws on black, a canvas unit a pixel.
  template <class Draw>
  Image Paint(Draw&& draw) {
    graphics.Clear({0, 0, 0, 1});
    batch.Begin(glm::ortho(0.f, 60.f, 0.f, 40.f, -1.f, 1.f));
    draw();
    batch.End();
    return graphics.Read();
  }

  Window window{{.title = "test", .width = 60, .height = 40}};
  Graphics graphics{window, "content/shaders"};
  Batch batch;
};

}  // namespace engine
