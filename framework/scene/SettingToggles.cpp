#include "framework/scene/SettingToggles.h"

namespace framework {

void SettingToggleView::OnRegister() {
  MainView::OnRegister();
  Refresh();
}

void SettingToggleView::OnClick() {
  Toggle();
  Refresh();
}

void SettingToggleView::Refresh() {
  if (_label) _label->text = fmt::format("{} {}", Word(), IsOn() ? "ON" : "OFF");
  if (_OnIcon) _OnIcon->SetEnabled(IsOn());
  if (_OffIcon) _OffIcon->SetEnabled(!IsOn());
}

void OpenSettingsButtonView::OnClick() {
  soundManager->PlaySound(soundManager->Map().GeneralButtonClick, SoundLayer::Main, false);
  requestOpenSettingsSignal->Dispatch();
}

}  // namespace framework
