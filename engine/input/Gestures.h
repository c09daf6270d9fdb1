// Gestures made of the touches of each frame. Several may go on at once: two fingers that part while they move give a
// pinch and a drag. Who wants one to outrank another says so where gestures are heard.
#pragma once

#include <cstdint>
#include <functional>
#include <glm/vec2.hpp>
#include <vector>

#include "engine/input/Input.h"
#include "engine/object/Event.h"

namespace engine {

enum class GestureKind : std::uint8_t { Tap, Drag, Swipe, Pinch, TwoFingerDrag, Twist, FingerDown, FingerUp };
enum class GesturePhase : std::uint8_t { None, Started, Updated, Ended };

struct Gesture {
  GestureKind kind = GestureKind::Tap;
  GesturePhase phase = GesturePhase::None;  // None for what is told once: taps, swipes, a finger down or up
  glm::vec2 position{};                     // pixels; with two fingers the middle between them
  glm::vec2 startPosition{};
  glm::vec2 movement{};  // since the last update; of a swipe the whole way
  float delta = 0;       // since the last update: pixels by which a pinch opened, degrees by which a twist turned left
};

class Gestures {
 public:
  Event<const Gesture&> Recognised;

  // Whether a touch at this place may take part. The interface says no where it lies above the scene.
  std::function<bool(glm::vec2)> mayBegin;

  float oneFingerTolerance = 0.5f;  // centimetres that a finger may stray before it drags

  void SetDensity(float dotsPerInch) { dotsPerCentimetre_ = dotsPerInch / 2.54f; }
  void Update(const Input& input, float seconds);

 private:
  struct Finger {
    int id;
    glm::vec2 start, position;
  };
  // Where all fingers are as a whole.
  struct Pose {
    glm::vec2 middle{};
    float gap = 0;
    float angle = 0;
  };
  struct Rule;
  static const Rule rules[];

  bool MayBegin(glm::vec2 place) const { return !mayBegin || mayBegin(place); }
  Pose CurrentPose() const;
  void FollowRules();
  void EndAll();
  void Land(const Touch& touch);
  void Lift(const Touch& touch);
  void FollowWheel(const Input& input);

  std::vector<Finger> fingers_;
  bool joining_ = false;  // none has left since the first came; what is left over of a pinch is no drag
  bool strayed_ = false;  // no tap any more
  float held_ = 0;        // seconds since the first finger came
  Pose start_, last_;
  float turned_ = 0;     // degrees since the start, half turns and more as well
  unsigned active_ = 0;  // a bit for each rule

  bool wheeling_ = false;
  float wheel_ = 0;  // pixels that the mouse wheel has still to pinch
  glm::vec2 wheelPlace_{};

  float dotsPerCentimetre_ = 96 / 2.54f;
};

}  // namespace engine
