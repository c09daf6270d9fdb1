// Pictures of people for cards and icons. They stand backstage, which no camera of a scene sees, and only as long as
// they are photographed.
#pragma once

#include "game/looks/ShapingRoleData.h"

namespace engine {
class RenderTexture;
}

namespace app {

studio::PavoRoleEntity& AddBackstage(engine::World& world, const game::TownLook& look, const std::string& animator);

struct Shot {
  glm::vec2 middle{0, .9f};  // in metres, to her left and up, from where she stands
  float height = 1.9f;       // of what is seen
  const char* bone = "";     // from there instead
};
// Fills a part of the texture, 0 to 1; what is not painted stays clear.
void Photograph(studio::PavoRoleEntity& figure, const std::shared_ptr<engine::RenderTexture>& into,
                const engine::Rect& part, const Shot& shot);

}  // namespace app
