#include "game/diy/StepItem.h"

namespace game {

void DIYStepUIItem::Init(const std::string& id, studio::PavoUIButtonID button, std::shared_ptr<engine::Sprite> icon) {
  Object().SetName(id);
  buttonId = button;
  Object().At("Icon")->Get<engine::Picture>()->sprite = std::move(icon);
}

void DIYStepUIItem::SetSelected(bool selected) {
  Object().At("Chosen")->SetActive(selected);
}

void DIYStepUIItem::OnBeginDrag(const engine::PointerEvent& event) {
  const glm::vec2 way = glm::abs(event.position - event.start);
  isTaken_ = canBeTaken && way.x >= way.y && IsTouchEnabled();
  isTaken_ ? Taken(event) : List().OnBeginDrag(event);
}

void DIYStepUIItem::OnDrag(const engine::PointerEvent& event) {
  isTaken_ ? Carried(event) : List().OnDrag(event);
}

void DIYStepUIItem::OnEndDrag(const engine::PointerEvent& event) {
  isTaken_ ? Dropped(event) : List().OnEndDrag(event);
  isTaken_ = false;
}

}  // namespace game
