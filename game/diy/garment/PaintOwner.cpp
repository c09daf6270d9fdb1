#include "game/diy/garment/PaintOwner.h"

#include "game/diy/SceneManager.h"

namespace game {

using engine::GestureKind;
using engine::GesturePhase;

void DIYStepPaintOwner::InitStep() {
  DIYStepBase::InitStep();
  Owner->Stand().TurnToFront(0.5f);
}

DIYCanvasMeshPainter& DIYStepPaintOwner::Painter() const {
  auto& cloth = *Garment().Find<engine::SolidRenderer>();
  if (auto* painter = cloth.Object().Get<DIYCanvasMeshPainter>()) return *painter;
  auto& painter = cloth.Object().Add<DIYCanvasMeshPainter>();
  painter.Init(cloth, Owner->MainCamera(), Owner->Panels());
  return painter;
}

void DIYStepPaintOwner::OnStepEntered() {
  Owner->ShowNextButton(true);
  Owner->ShowCleanButton(true);
  Owner->TellThatItTurns();
}

void DIYStepPaintOwner::OnStepWillExit() {
  _isDressRotating = false;
  Owner->ShowCleanButton(false);
}

void DIYStepPaintOwner::OnTouch(const engine::Gesture& touch) {
  if (touch.kind != GestureKind::Drag) return;
  constexpr float degreesOfPixel = -0.2f;
  if (touch.phase == GesturePhase::Started && !IsOnGarment(touch.startPosition)) {
    _isDressRotating = true;
    OnDressRotateStarted();
  }
  if (_isDressRotating) Owner->Stand().Turn(degreesOfPixel * touch.movement.x);
  if (touch.phase == GesturePhase::Ended) _isDressRotating = false;
}

}  // namespace game
