#include "engine/run/DeviceDialogs.h"

#include "engine/assets/Assets.h"
#include "engine/frame/World.h"
#include "engine/object/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace engine {
namespace {

void SetText(const SceneObject& on, const char* place, const std::string& text) {
  on.At(place)->Find<Text>()->text = text;
}

// "android.permission.READ_MEDIA_IMAGES" reads "read media images".
std::string PlainName(std::string_view permission) {
  std::string name(permission.substr(permission.rfind('.') + 1));
  for (char& letter : name) letter = letter == '_' ? ' ' : static_cast<char>(std::tolower(letter));
  return name;
}

}  // namespace

DeviceDialogs::DeviceDialogs(World& world, DesktopDevice& device) : world_(world), device_(device) {
  alerts_ = device.AlertAsked.Connect([this](const auto& alert, const auto& reply) { ShowAlert(alert, reply); });
  permissions_ =
      device.PermissionAsked.Connect([this](const auto& name, const auto& reply) { AskPermission(name, reply); });
  toasts_ = device.ToastShown.Connect([this](const std::string& text) { ShowToast(text); });
}

void DeviceDialogs::ShowAlert(const Alert& alert, const Device::AlertReply& reply) {
  const auto content = world_.assets->Load<Template>("kit/Alert");
  if (!content) return reply(AlertAnswer::Cancelled);
  SceneObject& dialog = content->Instantiate(nullptr);
  dialog.Outlive();
  SetText(dialog, "Mask/Panel/Ribbon", alert.title);
  SetText(dialog, "Mask/Panel/Message", alert.message);
  const auto offer = [&](const char* place, const std::string& text, AlertAnswer answer) {
    SceneObject& button = *dialog.At(place);
    SetText(button, ".", text);
    button.SetActive(!text.empty());
    button.Get<Button>()->Pressed.Once(&button, [&dialog, reply, answer] {
      dialog.Destroy();
      reply(answer);
    });
  };
  offer("Mask/Panel/Buttons/Other", alert.otherButton, AlertAnswer::OtherButton);
  offer("Mask/Panel/Buttons/Button", alert.button, AlertAnswer::Button);
}

void DeviceDialogs::AskPermission(const std::string& name, const Device::PermissionReply& reply) {
  ShowAlert({.title = "Permission",
             .message = device_.Application().name + " asks for: " + PlainName(name),
             .button = "Allow",
             .otherButton = "Not now"},
            [reply](AlertAnswer answer) { reply(answer == AlertAnswer::Button); });
}

void DeviceDialogs::ShowToast(const std::string& text) {
  const auto content = world_.assets->Load<Template>("kit/Toast");
  if (!content) return;
  SceneObject& notice = content->Instantiate(nullptr);
  notice.Outlive();
  SetText(notice, ".", text);
  constexpr float fade = 0.2f, stay = 2.5f;
  const auto show = [&notice](const float& alpha) { notice.Get<CanvasGroup>()->alpha = alpha; };
  world_.tweens.Change<float>(notice, 0, 1, fade, show).InRealTime();
  world_.tweens.Change<float>(notice, 1, 0, fade, show).Delay(fade + stay).InRealTime().Then([&notice] {
    notice.Destroy();
  });
}

}  // namespace engine
