#include "engine/ui/Button.h"

#include <algorithm>

#include "engine/frame/World.h"

namespace engine {

// ---------------------------------------------------------------- answering a press

bool Pressable::TakesPress() const {
  return interactable && IsRunning() && IsInteractable(Object());
}

void Pressable::Widen(Scope& own) {
  const std::shared_ptr<Sprite> wanted = !interactable && off ? off : Face();
  if (auto* picture = wanted != shown_ ? Object().Get<Picture>() : nullptr) {
    if (!shown_) usual_ = picture->sprite;
    picture->sprite = wanted ? wanted : usual_;
    shown_ = wanted;
  }
  if (!interactable && !off) own.alpha *= 0.5f;
}

void Pressable::Spring(float share, float seconds, Ease ease) {
  Tweens& tweens = GetWorld().tweens;
  tweens.Cancel(spring_);
  spring_ = tweens.Scale(Object(), rest_ * share, seconds).Easing(ease).InRealTime();
}

void Pressable::OnPointerDown(const PointerEvent&) {
  if (down_ || !TakesPress()) return;
  if (!GetWorld().tweens.IsRunning(spring_)) rest_ = GetTransform().LocalScale();
  Spring(0.94f, 0.06f, Ease::QuadOut);
  down_ = true;
}

void Pressable::OnPointerUp(const PointerEvent&) {
  if (std::exchange(down_, false)) Spring(1, 0.18f, Ease::BackOut);
}

void Pressable::OnDisable() {
  Tweens& tweens = GetWorld().tweens;
  if (!std::exchange(down_, false) && !tweens.IsRunning(spring_)) return;
  tweens.Cancel(spring_);
  GetTransform().SetLocalScale(rest_);
}

void Button::OnPointerClick(const PointerEvent&) {
  if (!TakesPress()) return;
  const Calls calls = pressed;
  Pressed();
  calls();
}

// ---------------------------------------------------------------- switches

void Toggle::OnEnable() {
  if (mark) mark->SetActive(isOn_);
  if (!group ||
      std::ranges::find(group->toggles_, this, [](const auto& t) { return t.Get(); }) != group->toggles_.end())
    return;
  std::erase(group->toggles_, nullptr);
  group->toggles_.emplace_back(this);
}

void Toggle::Set(bool on, Notify notify) {
  if (isOn_ == on) return;
  isOn_ = on;
  if (mark) mark->SetActive(on);
  if (on && group) group->SwitchOffOthers(*this, notify);
  if (notify == Notify::No) return;
  const Calls calls = changed;
  Changed(on);
  calls();
}

void Toggle::OnPointerClick(const PointerEvent&) {
  if (!TakesPress() || (isOn_ && group && !group->mayAllBeOff)) return;
  Set(!isOn_);
}

Toggle* ToggleGroup::FirstOn() const {
  const auto found = std::ranges::find_if(toggles_, [](const auto& toggle) { return toggle && toggle->IsOn(); });
  return found == toggles_.end() ? nullptr : found->Get();
}

void ToggleGroup::SwitchOffOthers(const Toggle& except, Notify notify) {
  for (const Ref<Toggle>& toggle : std::vector(toggles_))
    if (toggle && toggle != &except) toggle->Set(false, notify);
}

void ToggleGroup::SetAllOff(Notify notify) {
  for (const Ref<Toggle>& toggle : std::vector(toggles_))
    if (toggle) toggle->Set(false, notify);
}

}  // namespace engine
