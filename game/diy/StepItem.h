// A cell in the list of a step. Some are chosen by a tap; others are dragged out onto the garment, while a drag along
// the list still scrolls it.
#pragma once

#include "engine/ui/ScrollView.h"
#include "game/Fwd.h"
#include "studio/core/Buttons.h"
#include "studio/core/MainController.h"

namespace game {

using studio::PavoUIButtonID;
using studio::PavoUINormalButton;

class DIYStepUIItem : public PavoUINormalButton, public engine::DragHandler {
 public:
  FIELDS_AFTER(PavoUINormalButton, DIYStepUIItem)

  // The object takes the id as its name.
  void Init(const std::string& id, PavoUIButtonID button, std::shared_ptr<engine::Sprite> icon);
  void SetSelected(bool selected);

  bool canBeTaken = false;
  Event<const engine::PointerEvent&> Taken, Carried, Dropped;

  void OnPointerClick(const engine::PointerEvent& event) override {
    if (!event.dragged) OnButtonClick();
  }
  void OnMayDrag(const engine::PointerEvent& event) override { List().OnMayDrag(event); }
  void OnBeginDrag(const engine::PointerEvent& event) override;
  void OnDrag(const engine::PointerEvent& event) override;
  void OnEndDrag(const engine::PointerEvent& event) override;

 private:
  engine::ScrollView& List() const { return *Object().FindAbove<engine::ScrollView>(); }
  bool isTaken_ = false;
};

}  // namespace game
