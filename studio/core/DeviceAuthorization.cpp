#include "studio/core/DeviceAuthorization.h"

#include "engine/device/Log.h"
#include "engine/device/Machine.h"
#include "engine/device/PlayerText.h"

namespace studio {
namespace {

constexpr const char* PermissionOf(AuthorizationType type) {
  if (type == AuthorizationType::Camera) return "android.permission.CAMERA";
  if (type == AuthorizationType::Storage) return "android.permission.WRITE_EXTERNAL_STORAGE";
  return nullptr;  // nobody has to be asked
}

const char* ConvertAuthorizationType(AuthorizationType type) {
  const char* permission = PermissionOf(type);
  if (!permission)
    engine::Warn(
        "AndroidAuthorizationBinding->ConvertPermissionCode: permission [{}] is NOT supported or NO need to check",
        engine::NameOf(type));
  return permission;
}

constexpr int FlagOf(AuthorizationType type) {
  return 1 << (static_cast<int>(type) % 32);
}

// Refusals that are remembered.
int RefusalOf(const std::string& permission) {
  constexpr std::pair<std::string_view, int> flags[] = {{"android.permission.CAMERA", 1},
                                                        {"android.permission.WRITE_EXTERNAL_STORAGE", 2},
                                                        {"android.permission.READ_EXTERNAL_STORAGE", 4}};
  const auto flag = std::ranges::find(flags, permission, &std::pair<std::string_view, int>::first);
  return flag == std::end(flags) ? 0 : flag->second;
}

void AddFlag(engine::Preferences& preferences, const char* key, int flag) {
  preferences.SetInteger(key, preferences.Integer(key) | flag);
}

}  // namespace

bool AndroidAuthorizationBinding::IsAuthorizationRequested(AuthorizationType type) const {
  return machine_.preferences->Integer(REQUESTED_FLAGS_KEY) & FlagOf(type);
}

void AndroidAuthorizationBinding::MarkAuthorizationRequested(AuthorizationType type) {
  AddFlag(*machine_.preferences, REQUESTED_FLAGS_KEY, FlagOf(type));
}

AuthorizationStatus AndroidAuthorizationBinding::GetAuthorizationStatus(AuthorizationType type) const {
  const char* permission = ConvertAuthorizationType(type);
  if (!permission || CheckSelfPermission(permission)) return AuthorizationStatus::Authorized;
  if (!IsAuthorizationRequested(type)) return AuthorizationStatus::NotDetermined;
  return ShouldShowRequestPermissionRationale(permission) ? AuthorizationStatus::Denied
                                                          : AuthorizationStatus::DeniedAlways;
}

void AndroidAuthorizationBinding::RequestAuthorization(AuthorizationType type, ResultAction result) {
  const char* permission = ConvertAuthorizationType(type);
  if (!permission) {
    if (result) result(true);
    return;
  }
  if (_requestingAuthorizationType != AuthorizationType::None)
    engine::Warn("AndroidAuthorizationBinding->RequestAuthorization: previous request [{}] is waiting, will replace.",
                 engine::NameOf(_requestingAuthorizationType));
  _requestingAuthorizationType = type;
  _requestingResultAction = std::move(result);
  RequestPermissions({permission}, DEFAULT_REQUEST_CODE);
}

void AndroidAuthorizationBinding::RequestPermissions(const std::vector<std::string>& permissions, int requestCode) {
  permissions_.RequestPermissions(permissions)
      .Then(this, [this, requestCode](const framework::PermissionRequestResult& answers) {
        PermissionsResult result{.requestCode = requestCode};
        for (const auto& [name, isGranted] : answers.permissions) {
          result.permissions.push_back(name);
          result.grantResults.push_back(isGranted);
        }
        onRequestPermissionsResult(result);
      });
}

void AndroidAuthorizationBinding::onRequestPermissionsResult(const PermissionsResult& result) {
  const AuthorizationType type = _requestingAuthorizationType;
  const auto wanted = type == AuthorizationType::None ? result.permissions.end()
                                                      : std::ranges::find(result.permissions, PermissionOf(type));
  if (result.requestCode == DEFAULT_REQUEST_CODE && wanted != result.permissions.end()) {
    MarkAuthorizationRequested(type);
    _requestingAuthorizationType = AuthorizationType::None;
    const bool isGranted = result.grantResults[static_cast<std::size_t>(wanted - result.permissions.begin())];
    if (const auto tell = std::exchange(_requestingResultAction, nullptr)) tell(isGranted);
  }
  requestPermissionsResultEvent(result);
}

void AndroidAuthorizationBinding::RequestPermission(const std::string& permission, const std::string& rationaleKey,
                                                    ResultAction result, Need need) {
  if (CheckSelfPermission(permission)) return result(true);
  const Question question{permission, rationaleKey, std::move(result), need};
  if (ShouldShowRequestPermissionRationale(permission)) return Explain(question, false);
  const bool isRefused = machine_.preferences->Integer(REFUSED_FLAGS_KEY) & RefusalOf(permission);
  isRefused ? Explain(question, true) : Ask(question);
}

void AndroidAuthorizationBinding::Ask(const Question& question) {
  permissions_.RequestPermissions({question.permission})
      .Then(this, [this, question](const framework::PermissionRequestResult& answers) {
        const bool isGranted = answers.IsGranted(question.permission);
        if (!isGranted) AddFlag(*machine_.preferences, REFUSED_FLAGS_KEY, RefusalOf(question.permission));
        if (isGranted || question.need == Need::Optional) return question.result(isGranted);
        RequestPermission(question.permission, question.rationaleKey, question.result, question.need);
      });
}

// The device does not ask again who has refused for good: only its settings help then.
void AndroidAuthorizationBinding::Explain(const Question& question, bool isRefusedForGood) {
  const auto text = [this](std::string_view key) { return engine::PlayerText(machine_, key); };
  const bool isVital = question.need == Need::Vital;
  engine::Alert alert{.title = text(isVital ? "Message" : "txt_cover_title"),
                      .message = text(question.rationaleKey),
                      .button = text(isRefusedForGood ? "Settings" : "txt_common_ok")};
  if (!isVital || isRefusedForGood) alert.otherButton = text(isVital ? "Cancel" : "txt_common_later");
  machine_.device->ShowAlert(alert, [=, self = engine::Ref(this)](engine::AlertAnswer answer) {
    if (!self) return;
    const bool isWanted = answer == engine::AlertAnswer::Button || (isVital && !isRefusedForGood);
    if (!isWanted) return isVital ? self->machine_.quit() : question.result(false);
    if (isRefusedForGood) self->machine_.device->OpenSettings();
    self->Ask(question);
  });
}

}  // namespace studio
