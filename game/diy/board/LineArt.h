// A picture to colour in. Whatever white lies between its closed lines is an area; the lines stay on top of all colour,
// and so does the pale shade within the areas.
#pragma once

#include "engine/data/Rect.h"
#include "engine/draw/Texture.h"
#include "game/Fwd.h"

namespace game {

class LineArt {
 public:
  explicit LineArt(const engine::Image& drawing);

  int Areas() const { return static_cast<int>(areas_.size()); }
  int AreaAt(glm::vec2 share) const;  // from 1; 0 is a line, a speck or beside the picture. Shares are 0 to 1

  const engine::Image& Ink() const { return ink_; }
  engine::Rect PlaceOf(int area) const;   // in shares of the picture
  engine::Image ShapeOf(int area) const;  // as large as its place, white with alpha

 private:
  struct Area {
    glm::ivec2 low, high;
  };
  void Flood(int start, std::vector<int>& found);
  void GrowIntoLines(std::vector<int> edge);
  void Measure();
  template <class Step>
  void Around(int at, Step step) const;
  glm::ivec2 Place(int at) const { return {at % ink_.Width(), at / ink_.Width()}; }

  engine::Image ink_;
  std::vector<std::uint8_t> map_;  // the area of each pixel
  std::vector<Area> areas_;
};

}  // namespace game
