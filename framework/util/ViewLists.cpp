#include "framework/util/ViewLists.h"

namespace framework {

void GoToggle::OnCreate() {
  if (auto* button = Object().Get<engine::Button>()) presses_ = button->Pressed.Connect(this, &GoToggle::DoOnClick);
}

void GoToggle::SetIsOn(bool on) {
  isOn = on;
  if (selected) selected->SetActive(on);
  if (unSelected) unSelected->SetActive(!on);
}

void GoToggle::DoOnClick() {
  SetIsOn(!isOn);
  ToggleEvent(*this);
}

void ViewToggle::OnCreate() {
  for (const Ref<SceneObject>& view : views) view->SetActive(false);
}

void ViewToggle::OpenView(SceneObject& view) {
  if (_activeView) _activeView->SetActive(false);
  _activeView = view;
  view.SetActive(true);
}

}  // namespace framework
