#include "engine/ui/DropDown.h"

#include "engine/ui/Interface.h"

namespace engine {

void DropDown::ShowCaption() {
  const bool exists = value_ >= 0 && value_ < static_cast<int>(options.size());
  if (caption) caption->text = exists ? options[value_] : "";
}

void DropDown::OnEnable() {
  ShowCaption();
  if (list) list->SetActive(false);
  if (item) item->SetActive(false);
}

void DropDown::Set(int value, Notify notify) {
  const int before = std::exchange(value_, value);
  ShowCaption();
  if (before != value && notify == Notify::Yes) Changed(value);
}

void DropDown::SetOptions(std::vector<std::string> texts) {
  options = std::move(texts);
  Set(0, Notify::No);
}

void DropDown::OnPointerClick(const PointerEvent&) {
  EventSystem& events = GetWorld().interface->events;
  if (events.Focus() == this) {
    events.SetFocus(nullptr);
  } else if (TakesPress()) {
    events.SetFocus(this);
    Open();
  }
}

void DropDown::Open() {
  if (!list || !item) return;
  for (int i = 0; i < static_cast<int>(options.size()); ++i) {
    SceneObject& copy = item->Clone(item->Parent());
    if (auto* text = copy.Find<Text>(Search::All)) text->text = options[i];
    if (auto* button = copy.Find<Button>(Search::All)) {
      presses_.push_back(button->Pressed.Connect(this, [this, i] {
        Set(i);
        GetWorld().interface->events.SetFocus(nullptr);
      }));
    }
    copy.SetActive(true);
    items_.emplace_back(copy);
  }
  list->SetActive(true);
}

void DropDown::Close() {
  if (list) list->SetActive(false);
  presses_.clear();
  for (const Ref<SceneObject>& copy : std::exchange(items_, {}))
    if (copy) copy->Destroy();
}

}  // namespace engine
