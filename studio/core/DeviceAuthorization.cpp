#include "studio/core/DeviceAuthorization.h"

#include "engine/device/Log.h"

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

}  // namespace

bool AndroidAuthorizationBinding::IsAuthorizationRequested(AuthorizationType type) const {
  return preferences_->Integer(REQUESTED_FLAGS_KEY) & FlagOf(type);
}

void AndroidAuthorizationBinding::MarkAuthorizationRequested(AuthorizationType type) {
  preferences_->SetInteger(REQUESTED_FLAGS_KEY, preferences_->Integer(REQUESTED_FLAGS_KEY) | FlagOf(type));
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

// She is asked for one after the other.
void AndroidAuthorizationBinding::Ask(PermissionsResult soFar) {
  const std::size_t asked = soFar.grantResults.size();
  if (asked == soFar.permissions.size()) return onRequestPermissionsResult(soFar);
  device_->RequestPermission(soFar.permissions[asked], [self = engine::Ref(this), soFar](bool granted) {
    if (!self) return;
    PermissionsResult next = soFar;
    next.grantResults.push_back(granted);
    self->Ask(std::move(next));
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

// A device that refuses without asking has been told so twice.
void AndroidAuthorizationBinding::RequestPermission(const std::string& permission, const std::string& rationaleKey,
                                                    ResultAction result) {
  if (device_->HasPermission(permission)) return result(true);
  if (device_->ShouldExplainPermission(permission)) return Explain(permission, rationaleKey, std::move(result));
  const auto isAtOnce = std::make_shared<bool>(true);
  device_->RequestPermission(permission, [=, self = engine::Ref(this)](bool granted) {
    if (!granted && *isAtOnce && self) return self->Explain(permission, rationaleKey, result);
    result(granted);
  });
  *isAtOnce = false;
}

void AndroidAuthorizationBinding::Explain(const std::string& permission, const std::string& rationaleKey,
                                          ResultAction result) {
  const engine::Alert alert{.title = texts_->Get("txt_cover_title"),
                            .message = texts_->Get(rationaleKey),
                            .button = texts_->Get("txt_common_ok"),
                            .otherButton = texts_->Get("txt_common_later")};
  device_->ShowAlert(alert, [=, device = device_.Share()](engine::AlertAnswer answer) {
    if (answer != engine::AlertAnswer::Button) return result(false);
    device->OpenSettings();
    device->RequestPermission(permission, result);
  });
}

}  // namespace studio
