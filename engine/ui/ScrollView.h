// Moves its content behind a window: the rectangle that the content hangs on, best with a Mask. It takes drags of its
// own and such as others pass on to it: buttons in a list decide themselves whether a drag moves them or the list.
#pragma once

#include "engine/ui/Element.h"
#include "engine/ui/Pointer.h"

namespace engine {

class ScrollBar;

class ScrollView : public Component, public DragHandler, public WheelHandler {
 public:
  Ref<SceneObject> content;
  bool horizontal = false, vertical = true;
  bool inertia = true;  // goes on when the finger has left
  bool elastic = true;  // gives way at the ends
  Ref<ScrollBar> barAcross, barUp;
  Event<glm::vec2> Changed;  // with the new shares
  FIELDS(ScrollView, content, horizontal, vertical, inertia, elastic, barAcross, barUp)

  // Of the way that the content can go: 0 shows its left or lower end, 1 its right or upper one.
  glm::vec2 Shares() const;
  void SetShares(glm::vec2 shares);

  glm::vec2 Velocity() const { return velocity_; }  // units a second
  void SetVelocity(glm::vec2 velocity) { velocity_ = velocity; }
  void StopMovement() { velocity_ = glm::vec2(0); }
  void Clamp();  // brings the content within its ends at once
  bool IsDragged() const { return finger_.has_value(); }

  void OnMayDrag(const PointerEvent&) override { StopMovement(); }
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnWheel(float notches) override;

 private:
  struct Range {  // how far the content may move from where it is
    float low, high;
  };
  Pane* Window() const;
  Range RangeOf(int axis) const;
  bool Moves(int axis) const { return axis == 0 ? horizontal : vertical; }
  glm::vec2 Excess() const;  // the way back to the nearest allowed place
  void MoveBy(glm::vec2 way);
  void Coast(float seconds);
  void ShowShares();
  void OnStart() override;
  void OnDisable() override;
  void OnLateUpdate(float seconds) override;

  glm::vec2 velocity_{0};
  glm::vec2 dragFrom_{0}, contentFrom_{0};
  glm::vec2 lastPlace_{0}, lastShares_{-1};
  std::optional<int> finger_;  // that drags it; others are not felt meanwhile
  Connection across_, up_;
};

// Shows the part of a whole that is seen, and moves it.
class ScrollBar : public Component, public DragHandler {
 public:
  bool upright = true;
  Ref<SceneObject> handle;
  Event<float> Changed;  // by a finger
  FIELDS(ScrollBar, upright, handle)

  float Value() const { return value_; }  // 0 is left or below, 1 right or above
  void Show(float value, float part);     // part: how much of the whole is seen

  bool DragsAtOnce() const override { return true; }
  void OnDrag(const PointerEvent& event) override;

 private:
  float value_ = 0, part_ = 1;
};

}  // namespace engine
