// Who gets a gesture, when several kinds want the same fingers. A kind can outrank others: while it goes on they are
// refused, and when it starts, those under way end.
//
//   pinches_ = touch->EnableGesture(PavoGestureType::Pinch, this, [this](const Gesture& pinch) { Zoom(pinch.delta); });
//   drags_ = touch->EnableGesture(PavoGestureType::Drag, this, [this](const Gesture& drag) { Turn(drag.movement); });
//   touch->SetGesturePriorities(PavoGestureType::Pinch, {PavoGestureType::Drag});
//
// A kind is heard as long as somebody keeps his connection; after that its priorities are forgotten.
#pragma once

#include <map>

#include "engine/draw/Collider.h"
#include "studio/touch/GestureSignals.h"

namespace studio {

enum class PavoGestureType : unsigned {
  None = 0,
  Tap = 1,
  Drag = 2,
  Swipe = 4,
  Pinch = 0x100,
  TwoFingerDrag = 0x200,
  Twist = 0x400,
  FingerDown = 0x10000,
  FingerUp = 0x20000,
  All_SingleTouch = Tap | Drag | Swipe,
  All_MultiTouch = Pinch | TwoFingerDrag | Twist,
  All_FingerEvent = FingerDown | FingerUp,
  All_Touch = All_SingleTouch | All_MultiTouch,
  All = All_Touch | All_FingerEvent,
};

class PavoTouchPriorityControl : public framework::GameView {
 public:
  bool IsOriginMultiTouchRecorded = true;  // two fingers are felt while a kind wants them, and later as before
  FIELDS(PavoTouchPriorityControl, IsOriginMultiTouchRecorded)

  // One kind, and a listener as Event::Connect takes it.
  template <class... Listener>
  [[nodiscard]] Connection EnableGesture(PavoGestureType gestureType, Listener&&... listener) {
    return Begin(gestureType).OnGesture.Connect(std::forward<Listener>(listener)...);
  }
  // For kinds that somebody hears already; no kind may come to outrank itself.
  void SetGesturePriorities(PavoGestureType gestureType, std::vector<PavoGestureType> lowPriorityGestureTypes);
  // Which layers of the interface keep a kind from the scene: by default all but that of what lets touches through.
  void SetIgnoreTouchUILayers(PavoGestureType gestureType, engine::LayerMask layers) { layers_[gestureType] = layers; }

  bool IsGestureProcessing(PavoGestureType gestureType) const;

 protected:
  void AddListeners() override;
  void OnUpdate(float seconds) override;
  void OnDisable() override { FeelTwoFingers(false); }

 private:
  struct Kind {
    Event<const Gesture&> OnGesture;
    std::vector<PavoGestureType> LowPriorityGestureTypes;
    unsigned HighPriorityGestureTypes = 0;
    Gesture last;
  };
  Kind& Begin(PavoGestureType type);
  Kind* Find(PavoGestureType type);  // if somebody hears it
  void OnGesture(const Gesture& gesture);
  bool ShouldIgnoreGesture(PavoGestureType type, glm::vec2 position) const;
  bool StartGestureProcess(PavoGestureType type);
  void CancelLower(PavoGestureType type);
  void FeelTwoFingers(bool wanted);

  Inject<GestureSignals> signals_;
  std::map<PavoGestureType, Kind> kinds_;
  std::map<PavoGestureType, engine::LayerMask> layers_;
  unsigned processing_ = 0;  // delivered now
  unsigned active_ = 0;      // under way, delivered or not
  std::optional<bool> multiTouchBefore_;
  std::vector<Connection> signalled_;
};

}  // namespace studio
