#include "engine/draw/Hue.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"

namespace engine {
namespace {

constexpr std::size_t mostDyed = 12;

// 0 to 6, once round the colours.
float HueOf(const Color& color) {
  const float high = std::max({color.r, color.g, color.b}), span = high - std::min({color.r, color.g, color.b});
  if (span <= 0) return 0;
  if (high == color.r) return std::fmod((color.g - color.b) / span + 6, 6.f);
  return high == color.g ? (color.b - color.r) / span + 2 : (color.r - color.g) / span + 4;
}

}  // namespace

std::optional<HueChange> HueChange::Of(const Material& material) {
  if (!material.Has("_Hue")) return std::nullopt;
  const auto number = [&](const char* name, float otherwise) {
    return material.Has(name) ? material.GetFloat(name) : otherwise;
  };
  return HueChange{material.GetColor("_Hue"), number("_SaturMin", 0), number("_SaturRatio", 1),
                   number("_SaturAdd", 0),    number("_LightMax", 2), number("_LightRatio", 1),
                   number("_LightAdd", 0)};
}

Color HueChange::Apply(const Color& color) const {
  const float high = std::max({color.r, color.g, color.b}), low = std::min({color.r, color.g, color.b});
  float light = (high + low) / 2, satur = (high - low) / std::max(1 - std::abs(2 * light - 1), .02f);
  satur = std::clamp(std::max(satur, saturMin) * saturRatio + saturAdd, 0.f, 1.f);
  light = std::clamp(std::min(light, lightMax) * lightRatio + lightAdd / 10, 0.f, 1.f);
  const float reach = satur * (1 - std::abs(2 * light - 1)), at = HueOf(hue);
  const auto part = [&](float turn) {
    const float k = std::fmod(turn + at, 6.f);
    return light + reach * (.5f - std::clamp(std::min(k, 4 - k), 0.f, 1.f));
  };
  return {part(5), part(3), part(1), color.a};
}

const Texture& DyedTextures::Dye(const std::shared_ptr<Texture>& texture, const HueChange& change) {
  std::erase_if(rows_, [](const Row& row) { return row.original.expired(); });
  const auto found = std::ranges::find_if(
      rows_, [&](const Row& row) { return row.original.lock() == texture && row.change == change; });
  if (found != rows_.end()) {
    std::rotate(found, found + 1, rows_.end());
    return *rows_.back().dyed;
  }
  auto dyed = texture->Clone();
  for (Pixel& pixel : dyed->Pixels().Pixels()) pixel = ToPixel(change.Apply(ToColor(pixel)));
  dyed->Upload();
  dyed->DropPixels();
  texture->DropPixels();
  if (rows_.size() == mostDyed) rows_.erase(rows_.begin());
  rows_.push_back({texture, change, std::move(dyed)});
  return *rows_.back().dyed;
}

}  // namespace engine
