/*
 * Passes recognised gestures on to listeners, by two routes. The controller sends them through
 * shared signals, and holds them back while gestures are switched off or a modal is present; the
 * control for a single object hands on each gesture unfiltered.
 */
#include "studio/touch/GestureSignals.h"

#include "engine/frame/World.h"

namespace studio {

GestureSignal& GestureSignals::Of(GestureKind kind) const {
  // The order here must match that of GestureKind, whose value is the index.
  GestureSignal* const all[] = {tap_.Get(),           drag_.Get(),  swipe_.Get(), pinch_.Get(),
                                twoFingerDrag_.Get(), twist_.Get(), down_.Get(),  up_.Get()};
  return *all[static_cast<std::size_t>(kind)];
}

bool PavoFingerGestureController::EnableGesture() const {
  const auto* controller = Object().Get<PavoMainController>();
  return ForceEnable || (m_EnableGestures && !modalityManager->IsModalPresent() && controller->TouchEnable());
}

void PavoFingerGestureController::AddListeners() {
  GameView::AddListeners();
  switches_ = enableGestureController->Connect(this, [this](bool enable) { m_EnableGestures = enable; });
  if (const auto& gestures = GetWorld().machine.gestures)
    recognised_ = gestures->Recognised.Connect(this, [this](const Gesture& gesture) { Pass(gesture); });
}

// Whoever heard a gesture begin hears its end, also when a popup cuts it off; and nobody hears the rest of one whose
// beginning was kept from him.
void PavoFingerGestureController::Pass(Gesture gesture) {
  const unsigned kind = 1u << static_cast<unsigned>(gesture.kind);
  const bool goesOn = gesture.phase == GesturePhase::Updated || gesture.phase == GesturePhase::Ended;
  if (goesOn && !(begun_ & kind)) return;
  if (!EnableGesture()) {
    // If a popup opens during a drag, the next update goes out as Ended and clears the bit, so the
    // updates after it stop at the check above. A beginning is dropped without setting the bit.
    if (!goesOn) return;
    gesture.phase = GesturePhase::Ended;
  }
  if (gesture.phase == GesturePhase::Started) begun_ |= kind;
  if (gesture.phase == GesturePhase::Ended) begun_ &= ~kind;
  signals_->Of(gesture.kind).Dispatch(gesture);
}

void GameFingerGestureControl::OnCreate() {
  recognised_ = GetWorld().machine.gestures->Recognised.Connect(
      this, [this](const Gesture& gesture) { heard_[static_cast<std::size_t>(gesture.kind)](gesture); });
}

}  // namespace studio
