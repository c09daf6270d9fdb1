#include "engine/animate/Animator.h"

#include "engine/frame/World.h"

namespace engine {

void Animator::SetController(std::shared_ptr<AnimatorController> controller) {
  controller_ = std::move(controller);
  playback_.reset();
}

// Made when first needed: what is asked of a sleeping figure still holds when she wakes.
Playback* Animator::Current() {
  if (!playback_ && controller_ && !controller_->states.IsEmpty()) playback_.emplace(controller_);
  return playback_ ? &*playback_ : nullptr;
}

void Animator::OnEnable() {
  step_ = GetWorld().steps.animate.Connect(this, [this] { Advance(GetWorld().clock.Delta()); });
}

// The next time it begins anew.
void Animator::OnDisable() {
  step_.Disconnect();
  playback_.reset();
}

bool Animator::Play(std::string_view state, float normalizedTime) {
  Playback* playback = Current();
  return playback && playback->Play(state, normalizedTime);
}

bool Animator::CrossFade(std::string_view state, float share, float normalizedTime) {
  Playback* playback = Current();
  return playback && playback->CrossFade(state, share, normalizedTime);
}

void Animator::Set(std::string_view flagOrTrigger, bool value) {
  if (Playback* playback = Current()) playback->Set(flagOrTrigger, value);
}

std::string_view Animator::State() const {
  return playback_ ? playback_->State() : std::string_view();
}
float Animator::NormalizedTime() const {
  return playback_ ? playback_->NormalizedTime() : 0;
}

void Animator::Evaluate(float seconds) {
  if (seconds == 0 && Current()) Current()->Settle();
  Advance(seconds);
}

void Animator::Advance(float seconds) {
  Playback* playback = Current();
  if (!playback) return;
  playback->SetSpeed(speed_);
  const std::vector<std::string> events = playback->Advance(seconds);
  puppet_.Apply(Object(), playback->Evaluate(), heels_);
  Posed(seconds);
  for (const std::string& event : events) Tell(event);
}

void Animator::Tell(const std::string& event) {
  std::vector<Ref<Component>> hearers;
  for (const auto& component : Object().Components()) hearers.emplace_back(component.get());
  for (const Ref<Component>& hearer : hearers) {
    const ComponentType* type = hearer ? GetWorld().types.Of(*hearer) : nullptr;
    if (!type) continue;
    for (const Operation& operation : type->operations)
      if (operation.name == event) operation.run(*hearer);
  }
}

}  // namespace engine
