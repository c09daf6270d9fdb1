#include "engine/ui/EventSystem.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/ui/Interface.h"

namespace engine {
namespace {

constexpr int seeThroughLayer = 2;

template <class Handler>
bool Handles(const SceneObject& object) {
  return std::ranges::any_of(object.Components(), [](const auto& component) {
    return component->IsRunning() && dynamic_cast<Handler*>(component.get());
  });
}

template <class Handler>
SceneObject* Nearest(SceneObject* object) {
  while (object && !Handles<Handler>(*object)) object = object->Parent();
  return object;
}

// To every handler of its kind on the object, though each may destroy the others.
template <class Handler, class Act>
void Tell(const Ref<SceneObject>& object, Act act) {
  if (!object) return;
  std::vector<Ref<Component>> all;
  for (const auto& component : object->Components())
    if (component->IsRunning() && dynamic_cast<Handler*>(component.get())) all.emplace_back(*component);
  for (const Ref<Component>& component : all)
    if (auto* handler = dynamic_cast<Handler*>(component.Get())) World::Guard([&] { act(*handler); });
}

}  // namespace

void PointerTrigger::OnPointerClick(const PointerEvent& event) {
  const Calls calls = clicked;
  Clicked(event);
  calls();
}

// ---------------------------------------------------------------- what lies there

const std::vector<EventSystem::Hit>& EventSystem::HitsAt(glm::vec2 position) {
  hits_.clear();
  const auto& canvases = interface_.Canvases();
  for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
    (*canvas)->Gather();
    const DrawList& list = (*canvas)->Shown();
    const auto isWithin = [&](const glm::mat4& toWorld, const Rect& area) {
      const auto point = interface_.ToLocal(toWorld, position);
      return point && area.Contains(*point);
    };
    for (auto item = list.items.rbegin(); item != list.items.rend(); ++item) {
      if (!item->scope.catchesPointer || !isWithin(item->toWorld, item->area)) continue;
      int clip = item->scope.clip;
      while (clip >= 0 && isWithin(list.clips[clip].toWorld, list.clips[clip].area)) clip = list.clips[clip].outer;
      if (clip >= 0) continue;
      SceneObject& object = item->graphic->Object();
      hits_.push_back({&object, object.Layer()});
    }
  }
  return hits_;
}

SceneObject* EventSystem::TopmostAt(glm::vec2 position) {
  const auto& hits = HitsAt(position);
  return hits.empty() ? nullptr : hits.front().object;
}

bool EventSystem::IsOverInterface(glm::vec2 position) {
  return std::ranges::any_of(HitsAt(position), [](const Hit& hit) { return hit.layer != seeThroughLayer; });
}

// ---------------------------------------------------------------- fingers

void EventSystem::SetDensity(float dotsPerInch) {
  if (dotsPerInch > 0) dragThreshold = dotsPerInch / 2.54f / 2;
}

void EventSystem::SetEnabled(bool enabled) {
  enabled_ = enabled;
  while (!enabled && !fingers_.empty())
    Lift(fingers_.back().event.finger, fingers_.back().event.position, Release::Cancelled);
}

void EventSystem::SetFocus(Component* handler) {
  if (focus_ == handler) return;
  const Ref<Component> before = std::exchange(focus_, handler);
  if (auto* lost = dynamic_cast<FocusHandler*>(before.Get())) World::Guard([&] { lost->OnFocusLost(); });
  if (auto* gained = dynamic_cast<FocusHandler*>(handler)) World::Guard([&] { gained->OnFocusGained(); });
}

EventSystem::Finger* EventSystem::Find(int finger) {
  const auto found = std::ranges::find(fingers_, finger, [](const Finger& f) { return f.event.finger; });
  return found == fingers_.end() ? nullptr : &*found;
}

void EventSystem::Press(int id, glm::vec2 position) {
  if (!enabled_) return;
  if (Find(id)) Lift(id, position, Release::Cancelled);
  SceneObject* top = TopmostAt(position);
  Finger finger{.event = {.finger = id, .position = position, .start = position, .over = top, .pressed = top},
                .press = Nearest<PressHandler>(top),
                .click = Nearest<ClickHandler>(top),
                .drag = Nearest<DragHandler>(top)};
  fingers_.push_back(finger);
  if (focus_ && !(top && top->IsWithin(focus_->Object()))) SetFocus(nullptr);
  Tell<DragHandler>(finger.drag, [&](DragHandler& handler) { handler.OnMayDrag(finger.event); });
  Tell<PressHandler>(finger.press, [&](PressHandler& handler) { handler.OnPointerDown(finger.event); });
}

void EventSystem::BeginDrag(Finger& finger) {
  finger.dragging = finger.event.dragged = true;
  const Finger now = finger;  // handlers may press and lift others
  if (now.press != now.drag) {
    finger.press = nullptr;
    Tell<PressHandler>(now.press, [&](PressHandler& handler) { handler.OnPointerUp(now.event); });
  }
  Tell<DragHandler>(now.drag, [&](DragHandler& handler) { handler.OnBeginDrag(now.event); });
}

void EventSystem::Move(int id, glm::vec2 position) {
  Finger* finger = Find(id);
  if (!finger || finger->event.position == position) return;
  PointerEvent& event = finger->event;
  event.movement = position - event.position;
  event.position = position;
  event.over = TopmostAt(position);
  if (!finger->dragging) {
    if (!finger->drag) return;
    bool atOnce = false;
    for (const auto& component : finger->drag->Components())
      if (const auto* handler = dynamic_cast<DragHandler*>(component.get())) atOnce |= handler->DragsAtOnce();
    if (!atOnce && glm::distance(position, event.start) <= dragThreshold) return;
    BeginDrag(*finger);
    finger = Find(id);
    if (!finger) return;
  }
  const Finger now = *finger;
  Tell<DragHandler>(now.drag, [&](DragHandler& handler) { handler.OnDrag(now.event); });
}

void EventSystem::Lift(int id, glm::vec2 position, Release release) {
  if (release == Release::Lifted) Move(id, position);
  Finger* found = Find(id);
  if (!found) return;
  found->event.over = TopmostAt(position);  // a handler may have changed what lies there
  const Finger finger = *found;
  fingers_.erase(fingers_.begin() + (found - fingers_.data()));

  Tell<PressHandler>(finger.press, [&](PressHandler& handler) { handler.OnPointerUp(finger.event); });
  const bool mayClick = release == Release::Lifted && (!finger.dragging || finger.click == finger.drag);
  if (mayClick && finger.click && Nearest<ClickHandler>(finger.event.over.Get()) == finger.click.Get())
    Tell<ClickHandler>(finger.click, [&](ClickHandler& handler) { handler.OnPointerClick(finger.event); });
  if (finger.dragging) Tell<DragHandler>(finger.drag, [&](DragHandler& handler) { handler.OnEndDrag(finger.event); });
}

void EventSystem::Hover(glm::vec2 position) {
  SceneObject* over = Nearest<HoverHandler>(TopmostAt(position));
  if (hovered_ == over) return;
  const PointerEvent event{.position = position, .start = position, .over = over};
  const Ref<SceneObject> before = std::exchange(hovered_, over);
  Tell<HoverHandler>(before, [&](HoverHandler& handler) { handler.OnPointerLeave(event); });
  Tell<HoverHandler>(hovered_, [&](HoverHandler& handler) { handler.OnPointerEnter(event); });
}

void EventSystem::Work(const Input& input) {
  for (const Touch& touch : std::vector(input.Touches())) {
    if (touch.phase == TouchPhase::Began) Press(touch.id, touch.position);
    if (touch.phase == TouchPhase::Moved) Move(touch.id, touch.position);
    if (touch.IsOver())
      Lift(touch.id, touch.position, touch.phase == TouchPhase::Ended ? Release::Lifted : Release::Cancelled);
  }
  if (!enabled_) return;
  if (std::exchange(pointer_, input.Pointer()) != input.Pointer()) Hover(input.Pointer());
  if (input.Wheel() != 0)
    Tell<WheelHandler>(Nearest<WheelHandler>(TopmostAt(input.Pointer())),
                       [&](WheelHandler& handler) { handler.OnWheel(input.Wheel()); });
}

}  // namespace engine
