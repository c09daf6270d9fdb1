#include <algorithm>
#include <cmath>

#include "press/clips/Limbs.h"

namespace press {

Leg::Leg(const Body& body, Side side)
    : sign_(side == Side::Left ? 1 : -1),
      end_(side == Side::Left ? ".L" : ".R"),
      channel_(side == Side::Left ? "foot.l" : "foot.r"),
      hip_("upperleg01" + end_) {
  const glm::dvec3 thigh = body.Rest("lowerleg01" + end_) - body.Rest(hip_),
                   shin = body.Rest("foot" + end_) - body.Rest("lowerleg01" + end_);
  thigh_ = glm::length(thigh);
  shin_ = glm::length(shin);
  thighRest_ = Axes(thigh / thigh_, axisX);
  shinRest_ = Axes(shin / shin_, axisX);
  toe_ = body.Rest("toe" + end_);
  ball_ = {toe_.x, body.floor, toe_.z};
  ankle_ = body.Rest("foot" + end_);
  heel_ = {ankle_.x, body.floor, .2};
}

// A positive heel bends the foot at the toes, which stay where they are; a negative one rocks it on its heel.
Leg::Sole Leg::Aim(const Stance& stance, double heels) const {
  const auto get = [&](const char* name) { return stance.Get(channel_ + name); };
  const glm::dquat yaw = Turn(axisY, sign_ * get(".turn")), shoe = Turn(axisX, heels);
  const glm::dvec3 toe = toe_ - ball_, toAnkle = ankle_ - toe_;
  const double pitch = get(".heel"), up = get(".up");
  const glm::dvec3 ball{sign_ * get(".out"), ball_.y + up, ball_.z + get(".fwd")};
  Sole sole;
  if (pitch >= 0) {
    sole.foot = yaw * Turn(axisX, heels + pitch * (1 - heels / 70));  // a foot in pumps stands on its toes already
    sole.ankle = ball + toe + sole.foot * toAnkle;
  } else {
    const glm::dquat rocked = yaw * Turn(axisX, pitch);
    const glm::dvec3 tip = (toe + shoe * (heel_ - toe_)) * glm::dvec3(1, 0, 1);  // where the heel meets the floor
    sole.foot = rocked * shoe;
    sole.ankle = ball + yaw * tip + rocked * (toe + shoe * toAnkle - tip);
  }
  // Toes stay flat while they are on the floor.
  sole.toes = yaw * Turn(axisX, pitch > 0 ? pitch * (1 - std::exp(-up / 2.5)) : pitch);
  return sole;
}

double Leg::Lift(double heels) const {
  const glm::dvec3 toAnkle = ankle_ - toe_;
  return (Turn(axisX, heels) * toAnkle).y - toAnkle.y;
}

void Leg::Solve(Stance& stance, const glm::dquat& hips, const Sole& sole) const {
  stance.Place("pelvis" + end_, hips);
  stance.Place(hip_, hips);
  const glm::dvec3 way = sole.ankle - stance[hip_].at, direction = glm::normalize(way);
  // The knee looks between the hips and the foot.
  const double out = stance.Get(sign_ > 0 ? "knee.l.out" : "knee.r.out");
  const glm::dvec3 front = Turn(axisY, sign_ * out) * (Between(hips, sole.foot, .5) * axisZ);
  const double distance = std::min(glm::length(way), Length() * .9995);
  const glm::dvec3 knee = Bend(direction, distance, thigh_, shin_, front);
  const glm::dvec3 hinge = glm::cross(direction, -Across(front, direction));
  const glm::dquat thigh = Axes(glm::normalize(knee), hinge) * glm::inverse(thighRest_),
                   shin = Axes(glm::normalize(way - knee), hinge) * glm::inverse(shinRest_);
  stance.Place(hip_, thigh);
  stance.Place("upperleg02" + end_, thigh);
  stance.Place("lowerleg01" + end_, shin);
  stance.Place("lowerleg02" + end_, shin);
  stance.Place("foot" + end_, sole.foot);
  stance.Place("toe" + end_, sole.toes);
}

}  // namespace press
