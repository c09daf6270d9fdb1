#include "engine/draw/Sprite.h"

#include "engine/data/Json.h"
#include "engine/draw/Texture.h"

namespace engine {
namespace {

Margins ReadMargins(const Json& json) {
  const auto side = [&](std::size_t i) {
    return i < json.Items().size() ? static_cast<float>(json.Items()[i].AsNumber()) : 0.f;
  };
  return {side(0), side(1), side(2), side(3)};
}

}  // namespace

Sprite::Sprite(std::shared_ptr<Texture> texture)
    : Sprite(texture, {0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())}) {}

Sprite::Sprite(std::shared_ptr<Texture> texture, const Rect& pixels)
    : texture(std::move(texture)), part(pixels), size(pixels.Size() / this->texture->scale) {}

Sprite::Sprite(std::shared_ptr<Texture> texture, const Json& description) : Sprite(std::move(texture)) {
  if (const Margins given = ReadMargins(description["size"]); given.left > 0) size = {given.left, given.bottom};
  border = ReadMargins(description["border"]);
  pad = ReadMargins(description["pad"]);
}

}  // namespace engine
