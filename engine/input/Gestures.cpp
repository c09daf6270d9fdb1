#include "engine/input/Gestures.h"

#include <cmath>

namespace engine {
namespace {

constexpr float tolerance = 0.5f;  // centimetres
constexpr float turnTolerance = 8;
constexpr float shortestSwipe = 1;  // centimetres
constexpr float longestSwipe = 0.5f;
constexpr float wheelNotch = 60;    // pixels of a pinch
constexpr float wheelShare = 0.3f;  // of what is left, each frame, so that a notch does not jerk

float Turn(float from, float to) {
  return std::remainder(to - from, 360.0f);
}

}  // namespace

// The gestures that go on for a while: how many fingers make them, and when they have strayed enough to start.
struct Gestures::Rule {
  GestureKind kind;
  std::size_t fingers;
  bool (*starts)(const Gestures& all, const Pose& now);
  float (*delta)(const Pose& last, const Pose& now);  // null where the movement says all
};

const Gestures::Rule Gestures::rules[] = {
    {GestureKind::Drag, 1,
     [](const Gestures& all, const Pose& now) {
       return glm::distance(now.middle, all.start_.middle) > all.oneFingerTolerance * all.dotsPerCentimetre_;
     },
     nullptr},
    {GestureKind::TwoFingerDrag, 2,
     [](const Gestures& all, const Pose& now) {
       return glm::distance(now.middle, all.start_.middle) > tolerance * all.dotsPerCentimetre_;
     },
     nullptr},
    {GestureKind::Pinch, 2,
     [](const Gestures& all, const Pose& now) {
       return std::abs(now.gap - all.start_.gap) > tolerance * all.dotsPerCentimetre_;
     },
     [](const Pose& last, const Pose& now) { return now.gap - last.gap; }},
    {GestureKind::Twist, 2, [](const Gestures& all, const Pose&) { return std::abs(all.turned_) > turnTolerance; },
     [](const Pose& last, const Pose& now) { return Turn(last.angle, now.angle); }},
};

Gestures::Pose Gestures::CurrentPose() const {
  Pose pose;
  for (const Finger& finger : fingers_) pose.middle += finger.position / static_cast<float>(fingers_.size());
  if (fingers_.size() == 2) {
    const glm::vec2 across = fingers_[1].position - fingers_[0].position;
    pose.gap = glm::length(across);
    pose.angle = glm::degrees(std::atan2(across.y, across.x));
  }
  return pose;
}

void Gestures::Update(const Input& input, float seconds) {
  held_ += seconds;
  for (const Touch& touch : input.Touches())
    for (Finger& finger : fingers_)
      if (finger.id == touch.id) finger.position = touch.position;
  FollowRules();
  for (const Touch& touch : input.Touches())
    if (touch.IsOver()) Lift(touch);
  for (const Touch& touch : input.Touches())
    if (touch.phase == TouchPhase::Began && MayBegin(touch.position)) Land(touch);
  FollowWheel(input);
}

void Gestures::FollowRules() {
  const Pose now = CurrentPose(), last = std::exchange(last_, now);
  turned_ += Turn(last.angle, now.angle);
  strayed_ = strayed_ || glm::distance(now.middle, start_.middle) > tolerance * dotsPerCentimetre_;
  for (unsigned i = 0; i < std::size(rules); ++i) {
    const Rule& rule = rules[i];
    if (rule.fingers != fingers_.size() || !joining_) continue;
    const unsigned bit = 1u << i;
    Gesture gesture{rule.kind,     GesturePhase::Updated,    now.middle,
                    start_.middle, now.middle - last.middle, rule.delta ? rule.delta(last, now) : 0};
    if (active_ & bit) {
      if (gesture.movement != glm::vec2() || gesture.delta != 0) Recognised(gesture);
    } else if (rule.starts(*this, now)) {
      active_ |= bit;
      gesture.phase = GesturePhase::Started;
      gesture.movement = {};  // what it took to be recognised is no part of it, or things would jump
      gesture.delta = 0;
      Recognised(gesture);
    }
  }
}

void Gestures::EndAll() {
  const unsigned ending = std::exchange(active_, 0);
  for (unsigned i = 0; i < std::size(rules); ++i)
    if (ending & (1u << i)) Recognised({rules[i].kind, GesturePhase::Ended, last_.middle, start_.middle, {}, 0});
}

void Gestures::Land(const Touch& touch) {
  EndAll();
  if (fingers_.empty()) {
    joining_ = true;
    held_ = 0;
  }
  strayed_ = !fingers_.empty();
  fingers_.push_back({touch.id, touch.position, touch.position});
  start_ = last_ = CurrentPose();
  turned_ = 0;
  Recognised({GestureKind::FingerDown, GesturePhase::None, touch.position, touch.position, {}, 0});
}

void Gestures::Lift(const Touch& touch) {
  const auto found =
      std::find_if(fingers_.begin(), fingers_.end(), [&](const Finger& finger) { return finger.id == touch.id; });
  if (found == fingers_.end()) return;
  EndAll();
  const Finger finger = *found;
  const bool alone = fingers_.size() == 1 && joining_ && touch.phase == TouchPhase::Ended;
  fingers_.erase(found);
  joining_ = false;

  const glm::vec2 way = finger.position - finger.start;
  const auto tell = [&](GestureKind kind) {
    Recognised({kind, GesturePhase::None, finger.position, finger.start, way, 0});
  };
  if (alone && !strayed_) tell(GestureKind::Tap);
  if (alone && held_ < longestSwipe && glm::length(way) > shortestSwipe * dotsPerCentimetre_) tell(GestureKind::Swipe);
  tell(GestureKind::FingerUp);
}

// A mouse has no second finger: its wheel pinches.
void Gestures::FollowWheel(const Input& input) {
  const auto tell = [&](GesturePhase phase, float delta) {
    Recognised({GestureKind::Pinch, phase, input.Pointer(), wheelPlace_, {}, delta});
  };
  if (input.Wheel() != 0 && fingers_.empty() && (wheeling_ || MayBegin(input.Pointer()))) {
    wheel_ += input.Wheel() * wheelNotch;
    if (!std::exchange(wheeling_, true)) {
      wheelPlace_ = input.Pointer();
      tell(GesturePhase::Started, 0);
    }
  }
  if (!wheeling_) return;
  if (std::abs(wheel_) < 1 || !fingers_.empty()) {
    wheeling_ = false;
    wheel_ = 0;
    return tell(GesturePhase::Ended, 0);
  }
  const float delta = wheel_ * wheelShare;
  wheel_ -= delta;
  tell(GesturePhase::Updated, delta);
}

}  // namespace engine
