// Legs and arms: from what the channels ask to turned bones.
#pragma once

#include "press/clips/Stance.h"

namespace press {

class Leg {
 public:
  // Where the ankle must be so that the foot stands as the channels ask.
  struct Sole {
    glm::dvec3 ankle{};
    glm::dquat foot{1, 0, 0, 0}, toes{1, 0, 0, 0};
  };

  Leg(const Body& body, Side side);
  Sole Aim(const Stance& stance, double heels) const;  // heels: degrees by which the shoe tips the foot
  double Lift(double heels) const;                     // how far such a shoe raises her
  void Solve(Stance& stance, const glm::dquat& hips, const Sole& sole) const;
  double Length() const { return thigh_ + shin_; }
  const std::string& Hip() const { return hip_; }

 private:
  double sign_;
  std::string end_, channel_, hip_;
  double thigh_, shin_;
  glm::dquat thighRest_, shinRest_;
  glm::dvec3 ankle_, toe_, ball_, heel_;  // the two last on the floor
};

class Arm {
 public:
  Arm(const Body& body, const std::map<std::string, Spot, std::less<>>& spots, Side side);
  void Solve(Stance& stance, const glm::dquat& chest) const;

 private:
  // The two bones' directions and the elbow's hinge.
  struct Reach {
    glm::dvec3 upper{}, fore{}, hinge{};
  };
  struct Goal {
    double weight = 0;  // how much of the way the hand goes there
    glm::dvec3 at{};
  };
  Goal FindGoal(const Stance& stance) const;
  Reach Draw(const Stance& stance, const glm::dquat& chest, const Reach& free, const Goal& goal) const;
  void Fingers(Stance& stance, const glm::dquat& hand) const;
  double Get(const Stance& stance, const char* channel) const { return stance.Get(channel_ + channel); }

  const std::map<std::string, Spot, std::less<>>& spots_;
  double sign_;
  std::string end_, channel_, hand_;
  double upperLength_, foreLength_;
  glm::dvec3 upperWay_;
  glm::dquat upperRest_, foreRest_;
  glm::dvec3 along_, palm_, across_;  // of the hand at rest
};

}  // namespace press
