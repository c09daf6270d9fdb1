// Turns channels into bones: hips as asked but within reach of both feet, chest and head against the world.
#pragma once

#include "press/clips/Limbs.h"

namespace press {

class BodySolver {
 public:
  BodySolver(const Body& body, const Script& script);  // both outlive it

  Stance Solve(Channels channels, double heels = 0) const;  // heels: degrees by which her shoes tip the feet
  const Body& Figure() const { return body_; }

 private:
  glm::dvec3 PlaceHips(const Stance& stance, const glm::dquat& hips, const Leg::Sole (&soles)[2], double lift) const;

  const Body& body_;
  Leg legs_[2];
  Arm arms_[2];
  glm::dvec3 centre_;  // between the hip joints
};

}  // namespace press
