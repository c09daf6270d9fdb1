#include "press/clips/preview/Canvas.h"

#include <algorithm>
#include <cmath>

namespace press {

namespace {

constexpr int fine = 2;  // pixels drawn for each that is kept, both ways
const glm::vec3 light = glm::normalize(glm::vec3(-.45f, .85f, .6f));

}  // namespace

Canvas::Canvas(int width, int height, float degrees, const glm::vec3& middle, float metres)
    : width_(width * fine),
      height_(height * fine),
      middle_(middle),
      scale_(static_cast<float>(height_) / metres),
      colors_(static_cast<std::size_t>(width_ * height_), glm::vec3(.88f, .87f, .92f)),
      depths_(colors_.size(), 1e9f),
      shaded_(colors_.size()) {
  const float angle = glm::radians(degrees), tilt = glm::radians(6.f);
  const glm::vec3 level(std::sin(angle), 0, -std::cos(angle));
  away_ = level * std::cos(tilt) - glm::vec3(0, std::sin(tilt), 0);
  right_ = glm::vec3(level.z, 0, -level.x);
  up_ = glm::cross(away_, right_);
}

glm::vec3 Canvas::Place(const glm::vec3& point) const {
  const glm::vec3 from = point - middle_;
  return {static_cast<float>(width_) / 2 + glm::dot(from, right_) * scale_,
          static_cast<float>(height_) / 2 + glm::dot(from, up_) * scale_, glm::dot(from, away_)};
}

template <class Paint>
void Canvas::Fill(const glm::vec3 (&corners)[3], Paint paint) {
  const auto &a = corners[0], &b = corners[1], &c = corners[2];
  const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
  if (std::abs(area) < 1e-6f) return;
  const int left = std::max(0, static_cast<int>(std::min({a.x, b.x, c.x}))),
            right = std::min(width_ - 1, static_cast<int>(std::max({a.x, b.x, c.x}))),
            low = std::max(0, static_cast<int>(std::min({a.y, b.y, c.y}))),
            high = std::min(height_ - 1, static_cast<int>(std::max({a.y, b.y, c.y})));
  for (int y = low; y <= high; ++y)
    for (int x = left; x <= right; ++x) {
      const float px = static_cast<float>(x) + .5f, py = static_cast<float>(y) + .5f;
      const float v = ((px - a.x) * (c.y - a.y) - (py - a.y) * (c.x - a.x)) / area,
                  w = ((b.x - a.x) * (py - a.y) - (b.y - a.y) * (px - a.x)) / area;
      if (v < 0 || w < 0 || v + w > 1) continue;
      const auto at = static_cast<std::size_t>(y * width_ + x);
      if (const float depth = a.z * (1 - v - w) + b.z * v + c.z * w; depth < depths_[at]) paint(at, depth, v, w);
    }
}

// Lines every half metre show whether a foot slides.
void Canvas::DrawFloor() {
  for (int y = 0; y < height_; ++y)
    for (int x = 0; x < width_; ++x) {
      const glm::vec3 start = middle_ + right_ * ((static_cast<float>(x - width_ / 2)) / scale_) +
                              up_ * (static_cast<float>(y - height_ / 2) / scale_);
      const glm::vec3 point = start - away_ * (start.y / away_.y);
      if (glm::dot(point - middle_, away_) > 2.5f) continue;
      const auto line = [](float place) { return std::abs(place * 2 - std::round(place * 2)) < .02f; };
      colors_[static_cast<std::size_t>(y * width_ + x)] =
          line(point.x) || line(point.z) ? glm::vec3(.66f, .64f, .72f) : glm::vec3(.79f, .77f, .83f);
    }
}

void Canvas::DrawShadow(const Solid& solid) {
  const auto fall = [&](std::size_t corner) {
    const glm::vec3 point = solid.points[solid.triangles[corner]];
    return Place(point - light * (std::max(0.f, point.y) / light.y));
  };
  for (std::size_t i = 0; i < solid.triangles.size(); i += 3)
    Fill({fall(i), fall(i + 1), fall(i + 2)}, [&](std::size_t at, float, float, float) {
      if (!shaded_[at]) colors_[at] *= .78f;
      shaded_[at] = true;
    });
}

void Canvas::Draw(const Solid& solid) {
  for (std::size_t i = 0; i < solid.triangles.size(); i += 3) {
    const std::uint16_t* corner = &solid.triangles[i];
    Fill({Place(solid.points[corner[0]]), Place(solid.points[corner[1]]), Place(solid.points[corner[2]])},
         [&](std::size_t at, float depth, float v, float w) {
           glm::vec3 normal = glm::normalize(solid.normals[corner[0]] * (1 - v - w) + solid.normals[corner[1]] * v +
                                             solid.normals[corner[2]] * w);
           if (glm::dot(normal, away_) > 0) normal = -normal;
           const float lit = .55f + .25f * normal.y + .45f * std::max(0.f, glm::dot(normal, light));
           depths_[at] = depth;
           colors_[at] = solid.color * std::min(lit, 1.15f);
         });
  }
}

engine::Image Canvas::Finish() const {
  engine::Image image(width_ / fine, height_ / fine);
  for (int y = 0; y < image.Height(); ++y)
    for (int x = 0; x < image.Width(); ++x) {
      glm::vec3 sum(0);
      for (int i = 0; i < fine * fine; ++i)
        sum += colors_[static_cast<std::size_t>((y * fine + i / fine) * width_ + x * fine + i % fine)];
      const glm::vec3 color = glm::clamp(sum / static_cast<float>(fine * fine), 0.f, 1.f) * 255.f;
      image.At(x, y) = {static_cast<std::uint8_t>(color.r), static_cast<std::uint8_t>(color.g),
                        static_cast<std::uint8_t>(color.b), 255};
    }
  return image;
}

}  // namespace press
