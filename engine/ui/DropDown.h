// One of several texts, chosen from a list that opens on a press and closes at the next one.
#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace engine {

class DropDown : public Pressable, public ClickHandler, public FocusHandler {
 public:
  std::vector<std::string> options;
  Ref<Text> caption;
  Ref<SceneObject> list;  // below this object; a Canvas that overrides sorting keeps it in front
  Ref<SceneObject> item;  // in the list, with a Button and a Text: copied for each option
  Event<int> Changed;
  FIELDS(DropDown, options, value_, caption, list, item, interactable, off)

  int Value() const { return value_; }
  void Set(int value, Notify notify = Notify::Yes);
  void SetOptions(std::vector<std::string> texts);  // and the first of them

  void OnPointerClick(const PointerEvent& event) override;
  void OnFocusLost() override { Close(); }

 private:
  void OnEnable() override;
  void Open();
  void Close();
  void ShowCaption();

  int value_ = 0;
  std::vector<Ref<SceneObject>> items_;
  std::vector<Connection> presses_;
};

}  // namespace engine
