// A value on a bar: set by a finger, or, when it takes no press, only shown, as progress.
#pragma once

#include "engine/ui/Button.h"

namespace engine {

class Slider : public Element, public PressHandler, public DragHandler {
 public:
  float least = 0, most = 1;
  bool whole = false;  // only whole numbers
  bool interactable = true;
  Ref<SceneObject> fill;  // within the bar, from its left end to the value
  Ref<SceneObject> knob;  // within the bar, at the value
  float fillMargin = 4;   // between the ends of the bar and those of the fill
  Event<float> Changed;
  FIELDS(Slider, least, most, value_, whole, interactable, fill, knob, fillMargin)

  float Value() const { return value_; }
  void Set(float value, Notify notify = Notify::Yes);

  void OnPointerDown(const PointerEvent& event) override { Follow(event); }
  bool DragsAtOnce() const override { return true; }
  void OnDrag(const PointerEvent& event) override { Follow(event); }

 private:
  void OnEnable() override { Place(); }
  void Widen(Scope& own) override { Place(); }
  void Place();
  void Follow(const PointerEvent& event);
  float Reach() const;  // how far the knob's middle stays from the ends

  float value_ = 0;
};

}  // namespace engine
