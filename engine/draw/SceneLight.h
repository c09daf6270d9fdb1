// How solid things in a scene are lit. The one that was switched on last counts; without any, a bright room is assumed.
#pragma once

#include "engine/data/Record.h"
#include "engine/object/Component.h"

namespace engine {

// Linear light: 1 is white, and more is possible.
struct Lighting {
  glm::vec3 from{.35f, .62f, .80f};  // towards the main light
  glm::vec3 key{.70f, .655f, .61f}, sky{.50f, .50f, .56f}, ground{.36f, .29f, .29f};
  glm::vec3 rimLeft{.62f, .50f, .40f}, rimRight{.70f, .58f, .62f};  // along the silhouette
  FIELDS(Lighting, from, key, sky, ground, rimLeft, rimRight)
};

class SceneLight final : public Component {
 public:
  Lighting light;
  FIELDS(SceneLight, light)

 private:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine
