#include "studio/core/DeviceAuthorization.h"

#include "engine/device/Log.h"

namespace studio {
namespace {

constexpr const char* PermissionOf(AuthorizationType type) {
  if (type == AuthorizationType::Camera) return "android.permission.CAMERA";
  if (type == AuthorizationType::Storage) return "android.permission.WRITE_EXTERNAL_STORAGE";
  return nullptr;  // nobody has to be asked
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
  const char* permission = PermissionOf(type);
  if (!permission || device_->HasPermission(permission)) return AuthorizationStatus::Authorized;
  if (!IsAuthorizationRequested(type)) return AuthorizationStatus::NotDetermined;
  return device_->ShouldExplainPermission(permission) ? AuthorizationStatus::Denied : AuthorizationStatus::DeniedAlways;
}

void AndroidAuthorizationBinding::RequestAuthorization(AuthorizationType type, ResultAction result) {
  const char* permission = PermissionOf(type);
  if (!permission) {
    if (result) result(true);
    return;
  }
  if (requestingResult_) engine::Warn("The request for {} still waits and is replaced.", PermissionOf(requesting_));
  requesting_ = type;
  requestingResult_ = std::move(result);
  device_->RequestPermission(permission, [self = engine::Ref(this), type](bool granted) {
    if (!self) return;
    self->MarkAuthorizationRequested(type);
    if (self->requesting_ != type) return;
    self->requesting_ = AuthorizationType::None;
    if (const auto tell = std::exchange(self->requestingResult_, nullptr)) tell(granted);
  });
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
