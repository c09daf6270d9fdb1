/*
 * Bind pairs the tracks of a clip with slots, shared between clips that drive the same target, and
 * Sample blends one moment of the clip into them. Sample needs the indices Bind gave for that clip
 * and pose.
 */
#include "engine/animate/Pose.h"

namespace engine {

std::vector<std::uint32_t> Pose::Bind(const Clip& clip) {
  std::vector<std::uint32_t> bound;
  for (const Track& track : clip.tracks) {
    const auto found =
        std::find_if(slots.begin(), slots.end(), [&](const Slot& slot) { return slot.target == track.target; });
    bound.push_back(static_cast<std::uint32_t>(found - slots.begin()));
    if (found == slots.end()) slots.push_back({track.target});
  }
  return bound;
}

void Sample(const Clip& clip, const std::vector<std::uint32_t>& slots, float time, float weight, Pose& pose) {
  const float part = glm::clamp(time / clip.length, 0.f, 1.f);
  for (std::size_t i = 0; i < clip.tracks.size(); ++i) {
    const Track& track = clip.tracks[i];
    const bool turns = track.target.property == Property::Turn;
    glm::vec4 value = track.keys.front();
    if (track.keys.size() > 1) {
      const float at = part * static_cast<float>(track.keys.size() - 1);
      // Keys are evenly spread: with 5 of them, 0.6 of the clip lands at 2.4, between keys 2 and
      // 3. The cap leaves a next key at the very end.
      const std::size_t before = std::min(static_cast<std::size_t>(at), track.keys.size() - 2);
      value = glm::mix(track.keys[before], track.keys[before + 1], at - static_cast<float>(before));
    }
    Pose::Slot& slot = pose.slots[slots[i]];
    if (weight < 1 && slot.set) {
      // A quaternion and its negative are the same turn; flipping one takes the shorter way.
      if (turns && glm::dot(value, slot.value) < 0) value = -value;
      value = glm::mix(slot.value, value, weight);
    }
    slot.value = turns ? glm::normalize(value) : value;
    slot.set = true;
  }
}

}  // namespace engine
