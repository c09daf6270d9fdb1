// Finds what a finger touches and tells the components there (see Pointer.h). It works in the input step of the frame.
#pragma once

#include <vector>

#include "engine/ui/Fwd.h"
#include "engine/ui/Pointer.h"

namespace engine {

class Input;

class EventSystem {
 public:
  struct Hit {
    SceneObject* object;
    int layer;
  };

  explicit EventSystem(Interface& interface) : interface_(interface) {}

  // All that catches the pointer at this place on the screen, topmost first. Valid until the next call.
  const std::vector<Hit>& HitsAt(glm::vec2 position);
  SceneObject* TopmostAt(glm::vec2 position);
  // Whether gestures there belong to the interface. What lies on layer 2 never claims them.
  bool IsOverInterface(glm::vec2 position);

  // Off, nothing new is told, and what is pressed or dragged ends without a click.
  void SetEnabled(bool enabled);
  bool IsEnabled() const { return enabled_; }

  float dragThreshold = 19;            // pixels that a finger moves before it drags
  void SetDensity(float dotsPerInch);  // makes that half a centimetre

  void SetFocus(Component* handler);  // null takes it away
  Component* Focus() const { return focus_.Get(); }

  void Work(const Input& input);
  // What Work does for each touch.
  void Press(int finger, glm::vec2 position);
  void Move(int finger, glm::vec2 position);
  enum class Release { Lifted, Cancelled };
  void Lift(int finger, glm::vec2 position, Release release = Release::Lifted);

 private:
  struct Finger {
    PointerEvent event;
    Ref<SceneObject> press, click, drag;  // who handles it
    bool dragging = false;
  };
  Finger* Find(int finger);
  void BeginDrag(Finger& finger);
  void Hover(glm::vec2 position);

  Interface& interface_;
  std::vector<Hit> hits_;
  std::vector<Finger> fingers_;
  Ref<Component> focus_;
  Ref<SceneObject> hovered_;
  glm::vec2 pointer_{-1};
  bool enabled_ = true;
};

}  // namespace engine
