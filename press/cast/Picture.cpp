#include "press/cast/Picture.h"

#include <algorithm>
#include <cmath>

namespace press::cast {

void Picture::Paint(const std::function<glm::vec4(vec2, const glm::vec4&)>& paint) {
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) At(x, y) = paint({(x + .5f) / width, (y + .5f) / height}, At(x, y));
}

Picture LayOut(int size, const std::vector<vec2>& texture, const Triangles& triangles, const Points& values,
               const std::vector<float>& nearness) {
  Picture picture(size, size, glm::vec4(0));
  std::vector<float> front(picture.pixels.size(), -1e9f);
  for (const Triangle& t : triangles) {
    const vec2 a = texture[t[0]] * float(size), b = texture[t[1]] * float(size), c = texture[t[2]] * float(size);
    const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
    if (std::abs(area) < 1e-9f) continue;
    const vec2 low = glm::max(glm::min(a, glm::min(b, c)), 0.f),
               high = glm::min(glm::max(a, glm::max(b, c)), size - 1.f);
    for (int y = int(low.y); y <= int(high.y); ++y)
      for (int x = int(low.x); x <= int(high.x); ++x) {
        const vec2 p(x + .5f, y + .5f);
        const float second = ((p.x - a.x) * (c.y - a.y) - (p.y - a.y) * (c.x - a.x)) / area;
        const float third = ((b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x)) / area;
        const vec3 share(1 - second - third, second, third);
        if (std::min({share.x, share.y, share.z}) < -1e-3f) continue;
        const float near = share.x * nearness[t[0]] + share.y * nearness[t[1]] + share.z * nearness[t[2]];
        float& before = front[std::size_t(y) * size + x];
        if (near <= before) continue;
        before = near;
        picture.At(x, y) = glm::vec4(Mix(values, t, share), 1);
      }
  }
  return picture;
}

void Widen(Picture& picture, int pixels) {
  for (; pixels > 0; --pixels) {
    const Picture old = picture;
    for (int y = 0; y < picture.height; ++y)
      for (int x = 0; x < picture.width; ++x) {
        if (picture.At(x, y).w > 0) continue;
        glm::vec4 sum(0);
        for (const auto& [dx, dy] : {std::pair{-1, 0}, {1, 0}, {0, -1}, {0, 1}})
          if (const int px = x + dx, py = y + dy; px >= 0 && py >= 0 && px < old.width && py < old.height)
            sum += old.pixels[std::size_t(py) * old.width + px];
        if (sum.w > 0) picture.At(x, y) = sum / sum.w;
      }
  }
}

engine::Image ToImage(const Picture& picture) {
  engine::Image image(picture.width, picture.height);
  for (std::size_t i = 0; i < picture.pixels.size(); ++i) {
    const glm::vec4 p = glm::round(glm::clamp(picture.pixels[i], 0.f, 1.f) * 255.f);
    image.Pixels()[i] = {std::uint8_t(p.r), std::uint8_t(p.g), std::uint8_t(p.b), std::uint8_t(p.a)};
  }
  return image;
}

}  // namespace press::cast
