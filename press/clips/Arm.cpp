#include <algorithm>
#include <cmath>
#include <glm/gtx/quaternion.hpp>

#include "press/clips/Limbs.h"

namespace press {

namespace {

constexpr double shoulderShare = .25;  // of the arm's swing

struct Finger {
  const char* channel;
  double spread;     // how it takes part when the fan opens
  double shares[3];  // of the curl, joint by joint
};
constexpr Finger fingers[] = {{"thumb", 0, {.55, .8, .9}},
                              {"index", 1.1, {.75, 1.1, .7}},
                              {"middle", .2, {.75, 1.1, .7}},
                              {"ring", -.6, {.75, 1.1, .7}},
                              {"little", -1.4, {.75, 1.1, .7}}};

}  // namespace

Arm::Arm(const Body& body, const std::map<std::string, Spot, std::less<>>& spots, Side side)
    : spots_(spots),
      sign_(side == Side::Left ? 1 : -1),
      end_(side == Side::Left ? ".L" : ".R"),
      channel_(side == Side::Left ? "arm.l." : "arm.r."),
      hand_(side == Side::Left ? "hand.l." : "hand.r.") {
  const auto rest = [&](const char* bone) { return body.Rest(bone + end_); };
  const glm::dvec3 upper = rest("lowerarm01") - rest("upperarm01"), fore = rest("wrist") - rest("lowerarm01");
  upperLength_ = glm::length(upper);
  foreLength_ = glm::length(fore);
  upperWay_ = upper / upperLength_;
  const glm::dvec3 hinge = glm::cross(upper, fore);  // at rest the elbow is a little bent
  upperRest_ = Axes(upperWay_, hinge);
  foreRest_ = Axes(fore / foreLength_, hinge);
  along_ = glm::normalize(rest("finger3-1") - rest("wrist"));
  palm_ = glm::normalize(glm::cross(rest("finger2-1") - rest("finger5-1"), along_)) * -sign_;
  across_ = glm::normalize(rest("finger5-1") - rest("finger1-1"));
}

void Arm::Solve(Stance& stance, const glm::dquat& chest) const {
  // One swing from hanging, so that out and forward mix freely; then the twist.
  const double out = Get(stance, "out"), forward = Get(stance, "fwd"), swing = std::hypot(out, forward);
  const glm::dquat turned = chest * (swing > 0 ? Turn({-forward, 0, sign_ * out}, swing) : glm::dquat(1, 0, 0, 0)) *
                            Turn(-axisY, sign_ * Get(stance, "twist"));
  Reach reach{turned * -axisY, {}, turned * -axisX};
  reach.fore = Turn(reach.hinge, Get(stance, "elbow")) * reach.upper;

  // The collarbone rises with the arm.
  const Goal goal = FindGoal(stance);
  const double free = 1 - goal.weight;
  const double raised = 90 + glm::degrees(std::asin(std::clamp((glm::inverse(chest) * reach.upper).y, -1., 1.)));
  const std::string shoulder = sign_ > 0 ? "shoulder.l." : "shoulder.r.";
  const double up = stance.Get(shoulder + "up") + .22 * std::max(0., raised - 35) * free + 2 * goal.weight;
  const double ahead = stance.Get(shoulder + "fwd") + .08 * forward * free;
  const glm::dquat collar = chest * Turn(axisZ, sign_ * up) * Turn(axisY, -sign_ * ahead);
  for (const char* bone : {"clavicle", "shoulder01", "upperarm01"}) stance.Place(bone + end_, collar);
  if (goal.weight > 0) reach = Draw(stance, chest, reach, goal);

  const glm::dquat upper = Axes(reach.upper, reach.hinge) * glm::inverse(upperRest_),
                   fore = Axes(reach.fore, reach.hinge) * glm::inverse(foreRest_),
                   swung = glm::rotation(collar * upperWay_, reach.upper) * collar;
  const auto turn = [&](double share) {  // at 28 degrees less the palms face the thighs
    return Turn(reach.fore, sign_ * (Get(stance, "turn") - 28) * share) * fore;
  };
  const glm::dquat hand = turn(1) * Turn(glm::cross(along_, palm_), stance.Get(hand_ + "bend")) *
                          Turn(palm_, sign_ * stance.Get(hand_ + "side"));
  stance.Place("shoulder01" + end_, Between(collar, swung, shoulderShare));
  stance.Place("upperarm01" + end_, Between(swung, upper, .4));
  stance.Place("upperarm02" + end_, upper);
  stance.Place("lowerarm01" + end_, turn(.25));
  stance.Place("lowerarm02" + end_, turn(.65));
  stance.Place("wrist" + end_, hand);
  Fingers(stance, hand);
}

Arm::Goal Arm::FindGoal(const Stance& stance) const {
  const std::string prefix = hand_ + "at.";
  Goal goal;
  for (auto channel = stance.channels.lower_bound(prefix);
       channel != stance.channels.end() && channel->first.starts_with(prefix); ++channel) {
    if (channel->second <= 1e-4) continue;
    const Spot& spot = spots_.find(channel->first.substr(prefix.size()))->second;
    const Stance::Joint& joint = stance[spot.bone];
    const glm::dvec3 from = spot.at * glm::dvec3(sign_, 1, 1) - stance.body.Rest(spot.bone);
    goal.weight += channel->second;
    goal.at += channel->second * (joint.at + joint.turn * from);
  }
  if (goal.weight > 0) goal.at /= goal.weight;
  goal.weight = std::pow(std::min(1., goal.weight), 1.5);
  return goal;
}

// The wrist goes to its spot in an arc that keeps clear of the body, and the elbow to a natural place.
Arm::Reach Arm::Draw(const Stance& stance, const glm::dquat& chest, const Reach& free, const Goal& goal) const {
  const glm::dvec3 shoulder = stance["upperarm01" + end_].at;
  const glm::dvec3 start = shoulder + free.upper * upperLength_ + free.fore * foreLength_, way = goal.at - start;
  const glm::dvec3 away = Across((start + goal.at) / 2. - stance["spine03"].at, chest * axisY);
  const double w = goal.weight;
  const glm::dvec3 hand = start + way * w + glm::normalize(away) * glm::length(way) * .8 * w * (1 - w) - shoulder;
  const double distance =
      std::clamp(glm::length(hand), std::abs(upperLength_ - foreLength_) + 3, (upperLength_ + foreLength_) * .995);
  const glm::dvec3 direction = glm::normalize(hand), local = glm::inverse(chest) * direction;
  const double high = std::clamp(local.y * 1.6 + .7, 0., 1.);
  const glm::dvec3 natural =
      chest * (Turn(local, sign_ * Get(stance, "swivel")) *
               glm::mix(glm::dvec3(sign_ * .75, -.6, -.45), glm::dvec3(sign_ * .45, -1, -.1), high));
  const glm::dvec3 elbow = Bend(
      direction, distance, upperLength_, foreLength_,
      glm::normalize(glm::cross(direction, free.hinge)) * (1 - w) + glm::normalize(Across(natural, direction)) * w);
  const glm::dvec3 upper = glm::normalize(elbow), fore = glm::normalize(direction * distance - elbow);
  return {upper, fore, glm::normalize(glm::cross(upper, fore))};
}

void Arm::Fingers(Stance& stance, const glm::dquat& hand) const {
  for (int i = 0; i < 5; ++i) {
    const Finger& finger = fingers[i];
    const bool thumb = i == 0;
    const double across = stance.Get(hand_ + "across");
    glm::dquat turned = hand;
    for (int j = 0; j < 3; ++j) {
      const auto name = [&](int joint) {
        return "finger" + std::to_string(i + 1) + '-' + std::to_string(joint + 1) + end_;
      };
      const glm::dvec3 end = j < 2 ? stance.body.Rest(name(j + 1)) : stance.body.Tip(name(j));
      const glm::dvec3 axis = glm::cross(end - stance.body.Rest(name(j)), thumb ? across_ * .6 + palm_ * .8 : palm_);
      turned = turned * Turn(axis, stance.Get(hand_ + finger.channel) * finger.shares[j]);
      if (j == 0 && thumb)
        turned = turned * Turn(palm_, -sign_ * across) * Turn(along_, sign_ * .35 * across);
      else if (j == 0)
        turned = turned * Turn(palm_, sign_ * stance.Get(hand_ + "spread") * finger.spread);
      stance.Place(name(j), turned);
    }
  }
}

}  // namespace press
