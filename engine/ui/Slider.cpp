/*
 * Holds a number between two limits and shows it by the place of a knob and the width of a fill. A
 * press or drag goes through Follow, which turns the finger's place into a value for Set. Set only
 * stores and reports it; Place moves the parts, on enabling and in Widen.
 */
#include "engine/ui/Slider.h"

#include <cmath>

#include "engine/ui/Interface.h"

namespace engine {
namespace {

constexpr float leastFill = 24;  // the ends of its sprite

}  // namespace

float Slider::Reach() const {
  return knob && knob->GetPane() ? knob->GetPane()->Size().x / 2 : 0;
}

void Slider::Set(float value, Notify notify) {
  // Clamping comes after rounding, so a limit of 2.5 holds even for whole numbers.
  value = std::clamp(whole ? std::round(value) : value, least, std::max(least, most));
  if (value_ == value) return;
  value_ = value;
  if (notify == Notify::Yes) Changed(value);
}

void Slider::Place() {
  const Pane* pane = Object().GetPane();
  if (!pane) return;
  const Rect area = pane->Area();
  const float share = most > least ? std::clamp((value_ - least) / (most - least), 0.f, 1.f) : 0;
  const float reach = Reach(), at = area.x + reach + share * (area.width - 2 * reach);
  if (knob && knob->transform.LocalPosition().x != at) {
    const glm::vec3 place = knob->transform.LocalPosition();
    knob->transform.SetLocalPosition({at, place.y, place.z});
  }
  if (!fill || !fill->GetPane()) return;
  Pane& filled = *fill->GetPane();
  const float end = knob ? at : area.x + fillMargin + share * (area.width - 2 * fillMargin);
  // Anything above the least value shows at least leastFill, so the sprite's ends have room.
  const float width = share <= 0 ? 0 : std::max(leastFill, end - area.x - fillMargin);
  if (filled.Size().x != width) filled.SetWidth(width);
}

void Slider::Follow(const PointerEvent& event) {
  const Interface* interface = GetWorld().interface;
  const auto point = interface->ToLocal(Object(), event.position);
  if (!point || !interactable || !IsInteractable(Object())) return;
  const Rect area = Object().GetPane()->Area();
  const float reach = Reach();
  // Place's formula for the knob, solved for the share.
  Set(least + (most - least) * std::clamp((point->x - area.x - reach) / (area.width - 2 * reach), 0.f, 1.f));
}

}  // namespace engine
