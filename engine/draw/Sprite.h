// A part of a texture with its size on the canvas. The art kit's parts have a border for slicing, and a pad: the room
// for their shadow, which lies outside the visible rectangle.
#pragma once

#include <memory>
#include <string>

#include "engine/data/Rect.h"
#include "engine/draw/Fwd.h"

namespace engine {

class Json;

struct Sprite {
  Sprite() = default;
  explicit Sprite(std::shared_ptr<Texture> texture);  // all of it, a canvas unit a pixel
  Sprite(std::shared_ptr<Texture> texture, const Rect& pixels);
  // As sprites.json gives it: {"size": [w, h], "border": [left, bottom, right, top], "pad": [...]}. The texture may be
  // drawn at any scale.
  Sprite(std::shared_ptr<Texture> texture, const Json& description);

  glm::vec2 VisibleSize() const { return {size.x - pad.left - pad.right, size.y - pad.bottom - pad.top}; }

  std::shared_ptr<Texture> texture;
  Rect part;            // in pixels of the texture
  glm::vec2 size{0};    // in canvas units, with the pad
  Margins border, pad;  // in canvas units, from the outer edge
  std::string name;
};

}  // namespace engine
