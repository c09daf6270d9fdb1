// What clips say at one moment. Everything that any of them sets has a slot.
#pragma once

#include <cstdint>
#include <glm/glm.hpp>
#include <vector>

#include "engine/animate/Clip.h"

namespace engine {

struct Pose {
  struct Slot {
    Target target;
    glm::vec4 value{};
    bool set = false;  // some clip has spoken; until then the object keeps what it has
  };

  // The slots of a clip's tracks, in their order; missing ones are added.
  std::vector<std::uint32_t> Bind(const Clip& clip);

  std::vector<Slot> slots;
};

// Lays a moment of a clip over the pose, wholly at weight 1.
void Sample(const Clip& clip, const std::vector<std::uint32_t>& slots, float time, float weight, Pose& pose);

}  // namespace engine
