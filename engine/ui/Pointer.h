// What reaches the components of an interface when a finger or the mouse touches it. A component takes what it wants by
// inheriting from the handlers below. Each kind goes to the topmost object under the pointer, or to the nearest above
// it in the tree that handles this kind; all its components with that handler hear it.
//
// A click comes when finger and press end on the same object, before the end of a drag. After a drag it only comes to
// an object that handled this drag itself: a button within a list that was scrolled stays silent.
#pragma once

#include "engine/object/ComponentTypes.h"

namespace engine {

struct PointerEvent {
  int finger = 0;
  glm::vec2 position{0};     // on the screen, in pixels from the lower left
  glm::vec2 start{0};        // where it went down
  glm::vec2 movement{0};     // since the last event
  Ref<SceneObject> over;     // the topmost object under it now
  Ref<SceneObject> pressed;  // the topmost object where it went down
  bool dragged = false;      // since it went down
};

class PressHandler {
 public:
  virtual ~PressHandler() = default;
  virtual void OnPointerDown(const PointerEvent& event) {}
  virtual void OnPointerUp(const PointerEvent& event) {}  // also when the finger has left the object
};

class ClickHandler {
 public:
  virtual ~ClickHandler() = default;
  virtual void OnPointerClick(const PointerEvent& event) = 0;
};

class DragHandler {
 public:
  virtual ~DragHandler() = default;
  virtual bool DragsAtOnce() const { return false; }    // without the way that tells a drag from a tap
  virtual void OnMayDrag(const PointerEvent& event) {}  // a finger went down
  virtual void OnBeginDrag(const PointerEvent& event) {}
  virtual void OnDrag(const PointerEvent& event) = 0;
  virtual void OnEndDrag(const PointerEvent& event) {}
};

// The mouse alone.
class HoverHandler {
 public:
  virtual ~HoverHandler() = default;
  virtual void OnPointerEnter(const PointerEvent& event) {}
  virtual void OnPointerLeave(const PointerEvent& event) {}
};
class WheelHandler {
 public:
  virtual ~WheelHandler() = default;
  virtual void OnWheel(float notches) = 0;  // away from the player above 0
};

// The one that is written into.
class FocusHandler {
 public:
  virtual ~FocusHandler() = default;
  virtual void OnFocusGained() {}
  virtual void OnFocusLost() {}
};

// For those who only want to be told, such as a mask that closes its popup.
class PointerTrigger : public Component, public PressHandler, public ClickHandler {
 public:
  Event<const PointerEvent&> Pressed, Released, Clicked;
  Calls clicked;
  FIELDS(PointerTrigger, clicked)

  void OnPointerDown(const PointerEvent& event) override { Pressed(event); }
  void OnPointerUp(const PointerEvent& event) override { Released(event); }
  void OnPointerClick(const PointerEvent& event) override;
};

}  // namespace engine
