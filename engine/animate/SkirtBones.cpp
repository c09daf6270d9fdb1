#include "engine/animate/SkirtBones.h"

#include "engine/animate/Animator.h"
#include "engine/object/SceneObject.h"

namespace engine {

void SkirtBones::OnEnable() {
  posed_ = Object().GetOrAdd<Animator>().Posed.Connect(this, &SkirtBones::Follow);
}

std::optional<SkirtBones::Bones> SkirtBones::FindBones() const {
  Bones bones;
  bool all = true;
  const auto find = [&](const std::string& name) {
    SceneObject* found = Object().FindNamed(name);
    all = all && found;
    return found;
  };
  bones.root = find("root");
  for (int i = 0; i < Skirt::panels; ++i) {
    bones.panels[0][i] = find("skirt" + std::to_string(i));
    bones.panels[1][i] = find("hem" + std::to_string(i));
  }
  for (int side = 0; side < 2; ++side) {
    const std::string end = side == 0 ? ".L" : ".R";
    bones.legs[side] = {find("upperleg01" + end), find("lowerleg01" + end), find("foot" + end)};
    bones.arms[side] = {find("upperarm01" + end), find("finger3-2" + end)};
  }
  return all ? std::optional(bones) : std::nullopt;
}

void SkirtBones::Wear(const std::optional<Skirt::Cut>& cut) {
  skirt_.reset();
  const auto bones = FindBones();
  if (!bones) return;
  bones_ = *bones;
  skeleton_ = bones->root;
  Skirt::Joints joints;
  for (int i = 0; i < Skirt::panels; ++i) {
    const glm::vec3 upper = bones->panels[0][i]->transform.LocalPosition();
    joints[0][i] = upper;
    joints[1][i] = upper + bones->panels[1][i]->transform.LocalPosition();
    for (const auto& part : bones->panels) part[i]->transform.SetLocalRotation({1, 0, 0, 0});
  }
  if (cut) skirt_.emplace(*cut, joints);
}

void SkirtBones::Follow(float seconds) {
  if (!skirt_ || !skeleton_) return;
  const Transform& root = bones_.root->transform;
  const glm::mat4 toRoot = root.InverseMatrix();
  const auto at = [&](SceneObject* bone) { return glm::vec3(toRoot * glm::vec4(bone->transform.Position(), 1)); };
  std::array<Skirt::Leg, 2> legs;
  for (int side = 0; side < 2; ++side)
    legs[side] = {at(bones_.legs[side][0]), at(bones_.legs[side][1]), at(bones_.legs[side][2])};
  const Skirt::Angles& angles = skirt_->Solve(legs, glm::inverse(root.Rotation()) * glm::vec3(0, -1, 0), seconds);
  for (int i = 0; i < Skirt::panels; ++i) {
    const glm::quat upper = Skirt::Opened(i, angles[0][i]);
    bones_.panels[0][i]->transform.SetLocalRotation(upper);
    bones_.panels[1][i]->transform.SetLocalRotation(glm::inverse(upper) * Skirt::Opened(i, angles[1][i]));
  }
  for (const auto& arm : bones_.arms) ClearArm(arm);
}

// A hand that hangs inside the skirt: the whole arm turns outward at the shoulder.
void SkirtBones::ClearArm(const std::array<SceneObject*, 2>& arm) const {
  constexpr float thickness = .032f;
  const Transform& root = bones_.root->transform;
  Transform& shoulder = arm[0]->transform;
  const glm::vec3 middle = skirt_->Middle();
  for (int round = 0; round < 2; ++round) {
    const glm::vec3 hand = root.ToLocal(arm[1]->transform.Position()), joint = root.ToLocal(shoulder.Position());
    const glm::vec3 out = (hand - middle) * glm::vec3(1, 0, 1);
    const float radius = skirt_->RadiusAt(hand), reach = glm::length(out);
    const float sunk = glm::clamp((middle.y - hand.y + .05f) / .08f, 0.f, 1.f);  // comes softly as the hand goes down
    const float gap = (radius + thickness - reach) * sunk;
    if (radius <= 0 || gap <= 0 || reach < 1e-3f) return;
    const glm::vec3 length = hand - joint;
    const glm::quat away =
        glm::angleAxis(std::atan2(gap, glm::length(length)), glm::normalize(glm::cross(length, out)));
    const glm::quat toWorld = root.Rotation();
    shoulder.SetRotation(toWorld * away * glm::inverse(toWorld) * shoulder.Rotation());
  }
}

}  // namespace engine
