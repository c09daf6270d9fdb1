// A line that the player writes into. Its text shows on a label, which moves along when it is longer than the rectangle
// that the label hangs on; a Mask there cuts it off.
#pragma once

#include "engine/ui/LineEditor.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"

namespace engine {

class InputField : public Graphic, public PressHandler, public DragHandler, public FocusHandler {
 public:
  InputField() { color = {0xFF / 255.f, 0x86 / 255.f, 0xA8 / 255.f, 0.5f}; }  // of what is selected

  Ref<Text> label;
  Ref<SceneObject> placeholder;  // there while nothing is written
  int limit = 0;                 // characters; 0 is none
  bool interactable = true;
  Event<const std::string&> Changed, Ended;
  FIELDS(InputField, text_, label, placeholder, limit, interactable, color)

  const std::string& Value() const { return text_; }
  void SetValue(std::string_view text);  // tells nobody
  bool IsEditing() const { return editing_; }
  void BeginEditing();
  void EndEditing();

  void Draw(const Brush& brush) override;
  bool TakeChanges() override;
  void OnPointerDown(const PointerEvent& event) override;
  bool DragsAtOnce() const override { return true; }
  void OnDrag(const PointerEvent& event) override;
  void OnFocusGained() override;
  void OnFocusLost() override;

 private:
  void OnEnable() override;
  void OnDisable() override { EndEditing(); }
  void OnUpdate(float seconds) override;
  void Follow();  // the label shows the text, and the caret
  std::size_t PlaceAt(glm::vec2 screen) const;
  std::size_t CaretOnLabel() const { return editor_.caret + unfinished_.size(); }

  struct Look {
    std::size_t caret, from, to;
    bool blink;
    float shift;
    bool operator==(const Look&) const = default;
  };
  Look Now() const;

  LineEditor editor_;
  std::u32string unfinished_;  // a word that is still being composed
  std::string text_;
  std::optional<Look> seen_;
  float rest_ = 0, shift_ = 0;  // where the label stands, and how far it was moved
  double touched_ = 0;          // real time of the last change, from which the caret blinks
  double pressed_ = 0;          // the same of the last press
  bool editing_ = false;
};

}  // namespace engine
