// The figure while it is being solved: where each joint is and how its bone is turned, both against the world.
#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <string>
#include <vector>

#include "press/clips/Body.h"
#include "press/clips/Script.h"

namespace press {

enum class Side { Left, Right };

struct Stance {
  struct Joint {
    glm::dquat turn{1, 0, 0, 0};
    glm::dvec3 at{};
  };

  explicit Stance(const Body& body) : body(body), joints(body.bones.size()) {}

  const Joint& operator[](std::string_view bone) const { return joints[body.Index(bone)]; }
  double Get(std::string_view channel) const;  // 0 when no pose names it
  // Turns a bone; its joint moves with the parent, which was placed before.
  void Place(std::string_view bone, const glm::dquat& turn);

  const Body& body;
  Channels channels;
  std::vector<Joint> joints;  // by bone
};

// ---- turning things, in degrees

inline constexpr glm::dvec3 axisX{1, 0, 0}, axisY{0, 1, 0}, axisZ{0, 0, 1};

glm::dquat Turn(const glm::dvec3& axis, double degrees);
glm::dquat Share(const glm::dquat& turn, double share);
glm::dquat Between(const glm::dquat& a, const glm::dquat& b, double share);
glm::dquat Axes(const glm::dvec3& along, const glm::dvec3& hinge);    // of a bone that points along and bends about
glm::dvec3 Across(const glm::dvec3& v, const glm::dvec3& direction);  // what of v stands square on the direction

// Two bones of lengths a and b that reach over a distance: where the joint between them is, from the first.
glm::dvec3 Bend(const glm::dvec3& direction, double distance, double a, double b, const glm::dvec3& towards);

}  // namespace press
