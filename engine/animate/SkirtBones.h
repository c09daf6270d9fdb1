// Moves the panels of the skirt that a figure wears, each time her animator has set a pose, and keeps hanging hands out
// of wide ones. Lives beside the animator.
#pragma once

#include <array>
#include <optional>

#include "engine/animate/Skirt.h"
#include "engine/object/Component.h"

namespace engine {

class SkirtBones : public Component {
 public:
  void Wear(const std::optional<Skirt::Cut>& cut);  // none: the panels rest

 protected:
  void OnEnable() override;

 private:
  struct Bones {
    SceneObject* root = nullptr;
    std::array<std::array<SceneObject*, Skirt::panels>, 2> panels{};
    std::array<std::array<SceneObject*, 3>, 2> legs{};  // hip, knee, ankle
    std::array<std::array<SceneObject*, 2>, 2> arms{};  // shoulder, hand
  };
  std::optional<Bones> FindBones() const;
  void Follow(float seconds);
  void ClearArm(const std::array<SceneObject*, 2>& arm) const;

  std::optional<Skirt> skirt_;
  Bones bones_;  // stand and fall with their root
  Ref<SceneObject> skeleton_;
  Connection posed_;
};

}  // namespace engine
