// Dyeing: another hue for a texture, while its lights and shadows stay. Materials describe it by the colour "_Hue" and
// six numbers; shaders that list a texture as "dyed" show it so. The work is done once, when the colour changes.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/data/Color.h"
#include "engine/draw/Fwd.h"

namespace engine {

struct HueChange {
  Color hue;  // only its hue counts
  float saturMin = 0, saturRatio = 1, saturAdd = 0;
  float lightMax = 2, lightRatio = 1, lightAdd = 0;
  bool operator==(const HueChange&) const = default;

  static std::optional<HueChange> Of(const Material& material);  // none as long as it has no "_Hue"
  Color Apply(const Color& color) const;
};

class DyedTextures {
 public:
  const Texture& Dye(const std::shared_ptr<Texture>& texture, const HueChange& change);

 private:
  struct Row {
    std::weak_ptr<Texture> original;
    HueChange change;
    std::shared_ptr<Texture> dyed;
  };
  std::vector<Row> rows_;  // the last ones used at the end
};

}  // namespace engine
