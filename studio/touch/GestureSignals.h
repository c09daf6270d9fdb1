// The gestures of the player in the scene, as signals that everybody may inject:
//
//   Inject<TapGestureSignal> tapGestureSignal;
//   taps_ = tapGestureSignal->Connect(this, [this](const Gesture& tap) { Greet(tap.position); });
//
// None come while a popup is open or touch is switched off. Who wants several kinds, some before others, takes the
// PavoTouchPriorityControl.
#pragma once

#include <array>

#include "engine/input/Gestures.h"
#include "studio/core/MainController.h"

namespace studio {

using engine::Gesture;
using engine::GestureKind;
using engine::GesturePhase;

struct GestureSignal : engine::Signal<const Gesture&> {};
struct TapGestureSignal : GestureSignal {};
struct DragGestureSignal : GestureSignal {};  // of one finger
struct SwipeGestureSignal : GestureSignal {};
struct PinchGestureSignal : GestureSignal {};
struct TwoFingerDragGestureSignal : GestureSignal {};
struct TwistGestureSignal : GestureSignal {};
struct DownEventSignal : GestureSignal {};
struct UpEventSignal : GestureSignal {};
struct EnableFingerGestureSignal : engine::Signal<bool> {};

// All of them, for those who ask by kind.
class GestureSignals {
 public:
  GestureSignal& Of(GestureKind kind) const;

 private:
  Inject<TapGestureSignal> tap_;
  Inject<DragGestureSignal> drag_;
  Inject<SwipeGestureSignal> swipe_;
  Inject<PinchGestureSignal> pinch_;
  Inject<TwoFingerDragGestureSignal> twoFingerDrag_;
  Inject<TwistGestureSignal> twist_;
  Inject<DownEventSignal> down_;
  Inject<UpEventSignal> up_;
};

// Sends them. On the main controller's object.
class PavoFingerGestureController : public framework::GameView {
 public:
  bool ForceEnable = false;  // whatever is open
  FIELDS(PavoFingerGestureController, ForceEnable)

  bool EnableGesture() const;

 protected:
  void AddListeners() override;

 private:
  void Pass(Gesture gesture);

  Inject<GestureSignals> signals_;
  Inject<EnableFingerGestureSignal> enableGestureController;
  Inject<framework::IModalityManager> modalityManager;
  bool m_EnableGestures = true;
  unsigned begun_ = 0;  // a bit for each kind whose listeners wait for its end
  Connection recognised_, switches_;
};

// For a single object: every gesture there is, whatever else is open.
class GameFingerGestureControl : public Component {
 public:
  template <class... Listener>
  [[nodiscard]] Connection AddListener(GestureKind kind, Listener&&... listener) {
    return heard_[static_cast<std::size_t>(kind)].Connect(std::forward<Listener>(listener)...);
  }

 protected:
  void OnCreate() override;

 private:
  std::array<Event<const Gesture&>, 8> heard_;
  Connection recognised_;
};

}  // namespace studio
