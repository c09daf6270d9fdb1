// The first step: what the garment is made of, and its colour. Both may be changed later; what was printed, painted and
// sewn on the garment stays.
#pragma once

#include "game/diy/Step.h"
#include "game/diy/StepItem.h"
#include "game/diy/Swatch.h"
#include "studio/design/Fabrics.h"

namespace game {

class DIYStepFarbic : public DIYStepBase {
 public:
  std::shared_ptr<engine::Template> swatch;
  FIELDS_AFTER(DIYStepBase, DIYStepFarbic, swatch)

  DIYStepFarbic() : DIYStepBase(DIYStepType::Frabic) {}

  DIYTargetItemType TargetItemType() const override;
  void InitStep() override;
  void OnStepEntered() override;

 private:
  void AddFabrics();
  void AddColors();
  void Choose(int fabric, int color);
  void ShowThatThereIsMore();

  Inject<studio::DIYFrabicConfig> fabrics_;
  Inject<studio::GLD_DiyColorConfig> colors_;
  std::map<int, Ref<DIYStepUIItem>> items_;
  std::map<int, Ref<DrawingToolContent>> swatches_;
  bool hasShownMore_ = false;
  std::vector<Connection> taps_;
};

}  // namespace game
