#include "game/diy/FabricStep.h"

#include "engine/frame/World.h"
#include "engine/ui/Text.h"
#include "game/diy/SceneManager.h"

namespace game {

// Once it is cut, the finished garment shows how the cloth looks on it.
DIYTargetItemType DIYStepFarbic::TargetItemType() const {
  return Owner->Stand().GetTargetItem(DIYTargetItemType::Final) ? DIYTargetItemType::Final : kind.target;
}

void DIYStepFarbic::InitStep() {
  DIYStepBase::InitStep();
  taps_.clear();
  AddFabrics();
  AddColors();
  Choose(Owner->materialID(), Owner->colorID());
}

void DIYStepFarbic::AddFabrics() {
  items_.clear();
  for (const studio::DIYFrabicData& row : fabrics_->Rows()) {
    SceneObject& made = item->Instantiate(List().content.Get());
    auto& cell = *made.Get<DIYStepUIItem>();
    cell.Init(fabrics_->GetFrabicByIndex(row.m_index), PavoUIButtonID::DIY_FarbicItem,
              GetWorld().assets->Load<engine::Sprite>(row.m_iconPath));
    made.At("Title")->Get<engine::Text>()->text = fabrics_->GetFrabicNameGameLocalizationByIndex(row.m_index);
    items_.emplace(row.m_index, cell);
    taps_.push_back(cell.OnClickEvent.Connect(
        this, [this, fabric = row.m_index](PavoUINormalButton&) { Choose(fabric, Owner->colorID()); }));
  }
}

void DIYStepFarbic::AddColors() {
  swatches_.clear();
  for (const studio::GLD_DiyColorItem& row : colors_->Rows()) {
    auto& made = *swatch->Instantiate(panel_->At("Colours/Window/Content")).Get<DrawingToolContent>();
    made.SetColor(row.m_colorID, row.GetColor());
    swatches_.emplace(row.m_colorID, made);
    taps_.push_back(made.OnClickEvent.Connect(
        this, [this, color = row.m_colorID](PavoUINormalButton&) { Choose(Owner->materialID(), color); }));
  }
}

void DIYStepFarbic::Choose(int fabric, int color) {
  Owner->SetCloth(fabric, color);
  for (const auto& [index, cell] : items_) {
    cell->SetSelected(index == fabric);
    cell->Object().At("Icon")->Get<engine::Picture>()->color = fabrics_->SetUIMaterialColor(color);
  }
  for (const auto& [index, made] : swatches_) made->SetSelected(index == color);
}

void DIYStepFarbic::OnStepEntered() {
  Owner->ShowNextButton(true);
  if (!std::exchange(hasShownMore_, true)) ShowThatThereIsMore();
}

// The colours glide up a little and back again.
void DIYStepFarbic::ShowThatThereIsMore() {
  const Ref<engine::ScrollView> colors = panel_->At("Colours")->Get<engine::ScrollView>();
  GetWorld()
      .tweens.Change<float>(colors->Object(), 1, 0.6f, 0.9f,
                            [colors](float share) {
                              if (!colors->IsDragged()) colors->SetShares({0, share});
                            })
      .Easing(engine::Ease::SineInOut)
      .Repeat(2, engine::Loop::BackAndForth);
}

}  // namespace game
