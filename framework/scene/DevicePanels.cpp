#include "framework/scene/DevicePanels.h"

#include "engine/device/PlayerText.h"
#include "engine/frame/World.h"
#include "engine/input/Input.h"
#include "framework/scene/PopupMotion.h"

namespace framework {

using engine::Alert;
using engine::AlertAnswer;

void DevicePanels::OnCreate() {
  auto* device = dynamic_cast<engine::DesktopDevice*>(GetWorld().machine.device.get());
  if (!device) return;
  alerts_ = device->AlertAsked.Connect(this, &DevicePanels::ShowAlert);
  permissions_ = device->PermissionAsked.Connect(this, &DevicePanels::AskPermission);
  toasts_ = device->ToastShown.Connect(this, &DevicePanels::ShowToast);
  keys_ = GetWorld().steps.input.Connect(this, &DevicePanels::TakeKeys);
}

// Who closes an alert with the back key easily presses once too often, and does not mean to leave the game.
void DevicePanels::TakeKeys() {
  constexpr double slip = 1;  // seconds
  engine::Input& input = *GetWorld().machine.input;
  const double now = GetWorld().clock.UnscaledTime();
  if (auto* alert = Object().Find<UiGeneralDialog>()) {
    alertSeen_ = now;
    input.IsBackReleased() ? void(alert->HandleBackButtonPress()) : alert->AnswerEnter();
    input.ForgetKeys();
  } else if (input.IsBackReleased() && alertSeen_ >= 0 && now - alertSeen_ < slip) {
    input.ForgetKeys();
  }
}

void DevicePanels::ShowAlert(const Alert& alert, const Reply& reply) {
  GeneralDialogData data{.title = alert.title, .message = alert.message, .hasCloseButton = false};
  data.buttons.push_back({alert.button, [reply] { reply(AlertAnswer::Button); }});
  if (!alert.otherButton.empty())
    data.buttons.push_back({alert.otherButton, [reply] { reply(AlertAnswer::OtherButton); }});
  const auto handle = std::make_shared<TypedAppModalHandle<GeneralDialogData>>("GamePopups/DeviceAlert", data);
  // After one of the buttons this says nothing new.
  handle->CloseCompleteEvent.Once(this, [reply](IModalHandle&) { reply(AlertAnswer::Cancelled); });
  Object().Get<ModalityManager>()->Add(handle, false, false);
}

void DevicePanels::AskPermission(const std::string& name, const engine::Device::PermissionReply& reply) {
  constexpr std::pair<std::string_view, std::string_view> questions[] = {{"CAMERA", "txt_device_camera"},
                                                                         {"READ_EXTERNAL_STORAGE", "txt_device_album"},
                                                                         {"EXTERNAL_STORAGE", "txt_device_pictures"},
                                                                         {"", "txt_device_other"}};
  const auto question =
      std::ranges::find_if(questions, [&](const auto& row) { return name.find(row.first) != std::string::npos; });
  const engine::Machine& machine = GetWorld().machine;
  ShowAlert({.title = PlayerText(machine, "txt_cover_title"),
             .message = PlayerText(machine, question->second),
             .button = PlayerText(machine, "txt_device_allow"),
             .otherButton = PlayerText(machine, "txt_common_later")},
            [reply](AlertAnswer answer) { reply(answer == AlertAnswer::Button); });
}

void DevicePanels::ShowToast(const std::string& text) {
  const auto content = GetWorld().assets->Load<engine::Template>("GamePopups/Toast");
  if (!content) return;
  if (toast_) PopOut(*toast_, [old = toast_] { old->Destroy(); });
  toast_ = content->Instantiate(&Object());
  toast_->Find<engine::Text>()->text = text;
  PopIn(*toast_);
  StartRoutine(TakeAway(toast_));
}

Routine DevicePanels::TakeAway(Ref<SceneObject> toast) {
  constexpr float shown = 2.5f;
  co_await engine::RealSeconds{shown};
  if (toast && toast == toast_) PopOut(*toast, [toast] { toast->Destroy(); });
}

}  // namespace framework
