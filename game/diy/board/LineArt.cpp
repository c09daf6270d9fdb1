#include "game/diy/board/LineArt.h"

namespace game {

using engine::Image;
using engine::Pixel;

namespace {

constexpr std::size_t smallest = 320;  // pixels; less is a glint in an eye
constexpr int underLines = 5;          // pixels that a colour reaches below them, so that no white shows
constexpr std::uint8_t unseen = 255;   // white that belongs to no area yet
const engine::Color inkColor = {.263f, .125f, .310f, 1};

}  // namespace

LineArt::LineArt(const Image& drawing) : ink_(drawing.Width(), drawing.Height()), map_(drawing.Pixels().size()) {
  for (std::size_t at = 0; at < map_.size(); ++at) {
    const float light = engine::ToColor(drawing.Pixels()[at]).g;
    if (light > .5f) map_[at] = unseen;
    // As much ink over white as makes the tone that is there.
    ink_.Pixels()[at] = engine::ToPixel(inkColor.WithAlpha(std::clamp((1 - light) / (1 - inkColor.g), 0.f, 1.f)));
  }
  std::vector<int> found, edge;
  for (int at = 0; at < static_cast<int>(map_.size()); ++at) {
    if (map_[static_cast<std::size_t>(at)] != unseen) continue;
    Flood(at, found);
    edge.insert(edge.end(), found.begin(), found.end());
  }
  GrowIntoLines(std::move(edge));
  Measure();
}

template <class Step>
void LineArt::Around(int at, Step step) const {
  const glm::ivec2 place = Place(at);
  if (place.x > 0) step(at - 1);
  if (place.x + 1 < ink_.Width()) step(at + 1);
  if (place.y > 0) step(at - ink_.Width());
  if (place.y + 1 < ink_.Height()) step(at + ink_.Width());
}

void LineArt::Flood(int start, std::vector<int>& found) {
  const auto area = static_cast<std::uint8_t>(areas_.size() + 1);
  const auto take = [&](int at) {
    std::uint8_t& pixel = map_[static_cast<std::size_t>(at)];
    if (pixel == unseen) pixel = area, found.push_back(at);
  };
  found.clear();
  take(start);
  for (std::size_t i = 0; i < found.size(); ++i) Around(found[i], take);
  if (found.size() >= smallest && area < unseen - 1) return areas_.push_back({});
  for (const int at : found) map_[static_cast<std::size_t>(at)] = 0;
  found.clear();
}

void LineArt::GrowIntoLines(std::vector<int> edge) {
  for (int grown = 0; grown < underLines; ++grown) {
    std::vector<int> next;
    for (const int from : edge)
      Around(from, [&](int at) {
        std::uint8_t& pixel = map_[static_cast<std::size_t>(at)];
        if (pixel == 0) pixel = map_[static_cast<std::size_t>(from)], next.push_back(at);
      });
    edge = std::move(next);
  }
}

void LineArt::Measure() {
  for (Area& area : areas_) area = {{ink_.Width(), ink_.Height()}, {0, 0}};
  for (int at = 0; at < static_cast<int>(map_.size()); ++at)
    if (const std::size_t number = map_[static_cast<std::size_t>(at)]) {
      Area& area = areas_[number - 1];
      area = {glm::min(area.low, Place(at)), glm::max(area.high, Place(at) + 1)};
    }
}

int LineArt::AreaAt(glm::vec2 share) const {
  const glm::ivec2 size(ink_.Width(), ink_.Height()), at(glm::floor(share * glm::vec2(size)));
  if (at.x < 0 || at.y < 0 || at.x >= size.x || at.y >= size.y) return 0;
  return map_[static_cast<std::size_t>(at.y * size.x + at.x)];
}

engine::Rect LineArt::PlaceOf(int number) const {
  const Area& area = areas_.at(static_cast<std::size_t>(number - 1));
  const glm::vec2 size(ink_.Width(), ink_.Height());
  return engine::Rect::Between(glm::vec2(area.low) / size, glm::vec2(area.high) / size);
}

Image LineArt::ShapeOf(int number) const {
  const Area& area = areas_.at(static_cast<std::size_t>(number - 1));
  Image shape(area.high.x - area.low.x, area.high.y - area.low.y);
  for (int y = area.low.y; y < area.high.y; ++y)
    for (int x = area.low.x; x < area.high.x; ++x)
      if (map_[static_cast<std::size_t>(y * ink_.Width() + x)] == number)
        shape.At(x - area.low.x, y - area.low.y) = {255, 255, 255, 255};
  return shape;
}

}  // namespace game
