// The frame around what was put on the garment last, or was tapped. Within it a finger moves the thing; one handle
// turns it and makes it larger, the other takes it off. Beside the garment the frame gives way to a picture of it.
#pragma once

#include "engine/ui/Picture.h"
#include "engine/ui/Pointer.h"
#include "game/diy/garment/Element.h"
#include "studio/core/Audio.h"

namespace game {

class DIYStepElementUIEditBox : public Component,
                                public engine::PressHandler,
                                public engine::ClickHandler,
                                public engine::DragHandler {
 public:
  Ref<SceneObject> _frameTrans, _closeButton, _scaleButton;
  Ref<engine::Picture> _previewImage;
  FIELDS(DIYStepElementUIEditBox, _frameTrans, _closeButton, _scaleButton, _previewImage)

  Event<> Ended;            // a finger has let go
  Event<> Removed;          // the player wants it off
  Event<glm::vec2> Tapped;  // perhaps something else there is meant

  void Show(DIYElement* element);  // none: it goes
  void Follow();                   // its element was moved
  DIYElement* Shown() const { return element_.Get(); }

  bool DragsAtOnce() const override { return true; }
  void OnPointerDown(const engine::PointerEvent& event) override;
  void OnPointerUp(const engine::PointerEvent&) override { Press(1); }
  void OnPointerClick(const engine::PointerEvent& event) override;
  void OnDrag(const engine::PointerEvent& event) override;
  void OnEndDrag(const engine::PointerEvent&) override { Ended(); }

 private:
  void OnUpdate(float seconds) override;
  enum class EditMode { Move, Scale, Delete };
  void Pulse();
  void Press(float scale);

  Inject<studio::PavoAudio> audio_;
  Ref<DIYElement> element_;
  Ref<SceneObject> pressed_;
  EditMode mode_ = EditMode::Move;
  glm::vec2 offset_{0};  // from the finger to the element
  glm::vec2 arm_{1, 0};  // from the element to the finger, when it went down
  float scale_ = 1, angle_ = 0;
  glm::vec2 window_{0};  // in which it is shown
};

}  // namespace game
