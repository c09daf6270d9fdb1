/*
 * Plays the steps in turn, moving the model along her own forward direction, and after the last
 * puts her back at the start in the next outfit. OnUpdate does the walking, the curtain and the
 * change of step; time left over at a change is carried on, so the show does not drift.
 */
#include "app/showroom/Runway.h"

#include <algorithm>

#include "engine/frame/World.h"
#include "engine/sound/Sound.h"

namespace app {

using namespace engine;

namespace {
constexpr float curtainSeconds = .4f;
}

void Runway::OnStart() {
  start_ = model->GetTransform().LocalPosition();
  if (!steps.empty()) ComeAgain();
}

void Runway::ComeAgain() {
  model->GetTransform().SetLocalPosition(start_);
  model->NextOutfit();
  Begin(0);
}

void Runway::Begin(std::size_t step) {
  step_ = step;
  // Starts as far into the state as the step is already old: .1 s into a step of 2 s gives .05.
  model->Model().Mover().Play(steps[step_].state, time_ / steps[step_].seconds);
  if (!steps[step_].sound.empty()) GetWorld().sound->PlayOnce(steps[step_].sound);
}

void Runway::OnUpdate(float seconds) {
  if (steps.empty()) return;
  const Step& step = steps[step_];
  // Falls evenly to nothing, so a slowing step covers about half the way of a steady one.
  const float speed = step.speed * (step.slows ? std::max(1 - time_ / step.seconds, 0.f) : 1);
  Transform& place = model->GetTransform();
  place.SetLocalPosition(place.LocalPosition() + place.LocalRotation() * glm::vec3(0, 0, speed * seconds));
  time_ += seconds;

  // Only the last step closes the curtain and only the first opens it; in between both values
  // count as fully open. At .1 s into the first step alpha is 1 - .1 / .4 = .75.
  const float left = step_ + 1 == steps.size() ? step.seconds - time_ : curtainSeconds;
  const float passed = step_ == 0 ? time_ : curtainSeconds;
  curtain->alpha = 1 - std::clamp(std::min(left, passed) / curtainSeconds, 0.f, 1.f);

  if (time_ < step.seconds) return;
  time_ -= step.seconds;
  if (step_ + 1 < steps.size()) {
    Begin(step_ + 1);
  } else {
    ComeAgain();
  }
}

}  // namespace app
