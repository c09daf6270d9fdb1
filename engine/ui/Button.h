// What is pressed: buttons, switches and groups of switches.
#pragma once

#include "engine/frame/Tween.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Pointer.h"

namespace engine {

enum class Notify { Yes, No };  // whether listeners hear of a change made by the code

// Answers a finger: it gives way and springs back. Switched off it takes no press and shows another sprite on its
// object's picture; without one it fades.
class Pressable : public Element, public PressHandler {
 public:
  bool interactable = true;
  std::shared_ptr<Sprite> off;

  bool TakesPress() const;  // also asks the groups above

  void Widen(Scope& own) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;

 protected:
  void OnDisable() override;
  virtual std::shared_ptr<Sprite> Face() const { return nullptr; }  // in place of the picture's own sprite

 private:
  void Spring(float share, float seconds, Ease ease);

  std::shared_ptr<Sprite> usual_, shown_;  // the picture's own sprite, and the one that stands in for it
  glm::vec3 rest_{1};
  TweenId spring_ = 0;
  bool down_ = false;
};

class Button : public Pressable, public ClickHandler {
 public:
  Event<> Pressed;
  Calls pressed;
  FIELDS(Button, interactable, off, pressed)

  void OnPointerClick(const PointerEvent& event) override;
};

class ToggleGroup;

class Toggle : public Pressable, public ClickHandler {
 public:
  std::shared_ptr<Sprite> on;  // shown on its object's picture while it is on
  Ref<SceneObject> mark;       // there while it is on
  Ref<ToggleGroup> group;
  Event<bool> Changed;
  Calls changed;
  FIELDS(Toggle, isOn_, interactable, off, on, mark, group, changed)

  bool IsOn() const { return isOn_; }
  void Set(bool on, Notify notify = Notify::Yes);

  void OnPointerClick(const PointerEvent& event) override;

 private:
  void OnEnable() override;
  std::shared_ptr<Sprite> Face() const override { return isOn_ ? on : nullptr; }

  bool isOn_ = false;
};

// Of its toggles one is on at a time.
class ToggleGroup : public Component {
 public:
  bool mayAllBeOff = false;
  FIELDS(ToggleGroup, mayAllBeOff)

  Toggle* FirstOn() const;
  void SetAllOff(Notify notify = Notify::Yes);

 private:
  friend class Toggle;
  void SwitchOffOthers(const Toggle& except, Notify notify);

  std::vector<Ref<Toggle>> toggles_;
};

}  // namespace engine
