// Eight panels hang around the hips, each with a second one below it at the knees. The legs push them open, and they
// fall back by their own weight. Solved live, so that it holds for every movement and every blend of two. No objects in
// here: everything is in the space in which the hips rest, in metres and degrees.
#pragma once

#include <array>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <optional>

namespace engine {

struct MeshData;

class Skirt {
 public:
  static constexpr int panels = 8, directions = 16, depths = 13;
  using Joints = std::array<std::array<glm::vec3, panels>, 2>;  // upper and lower panels, the first in front
  using Angles = std::array<std::array<float, panels>, 2>;      // how far they open from how they rest

  // How a garment hangs at rest: in each direction and depth below the joint, how far it leans outward from hanging
  // straight. Not a number where there is no cloth.
  struct Cut {
    std::array<std::array<std::array<float, depths>, directions>, 2> lean;
    // How far each panel stands off its joint, at the joint's height and a step above, where it does not hang yet.
    std::array<std::array<float, 2>, panels> reach;
  };
  static std::optional<Cut> Measure(const MeshData& garment);  // none if it does not hang on the panels

  struct Leg {
    glm::vec3 hip{}, knee{}, ankle{};
  };

  Skirt(const Cut& cut, const Joints& joints) : cut_(cut), joints_(joints) {}

  // `down` is where things fall. With 0 seconds the cloth comes to rest at once.
  const Angles& Solve(const std::array<Leg, 2>& legs, const glm::vec3& down, float seconds);

  // How far the cloth reaches from the middle, at a point's height and in its direction; 0 above and below it.
  float RadiusAt(const glm::vec3& point) const;

  glm::vec3 Middle() const { return (joints_[0][0] + joints_[0][panels / 2]) / 2.f; }

  static glm::vec3 Outward(int direction);  // of the 16; panel i hangs in direction 2 i
  static glm::quat Opened(int panel, float degrees);

 private:
  std::array<float, panels> Push(const std::array<Leg, 2>& legs, int part) const;
  glm::vec3 JointOf(int part, int panel) const;
  float ReachAt(int panel, float depth) const;

  Cut cut_;
  Joints joints_;
  Angles angles_{}, speeds_{};
  bool rested_ = false;
};

}  // namespace engine
