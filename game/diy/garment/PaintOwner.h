// The base of all steps that work on the finished garment: it turns when a drag begins beside it.
#pragma once

#include "game/diy/Step.h"
#include "game/diy/garment/Canvas.h"

namespace game {

class DIYStepPaintOwner : public DIYStepBase {
 public:
  FIELDS_AFTER(DIYStepBase, DIYStepPaintOwner)

  void InitStep() override;
  void OnStepEntered() override;
  void OnTouch(const engine::Gesture& touch) override;
  void OnStepWillExit() override;

 protected:
  using DIYStepBase::DIYStepBase;
  DIYCanvasMeshPainter& Painter() const;  // with all that any step has put on the garment
  bool IsOnGarment(glm::vec2 screen) const {
    return Painter().HitMesh(screen, DIYCanvasMeshPainter::Layer::Decals).has_value();
  }

 private:
  bool _isDressRotating = false;
};

}  // namespace game
