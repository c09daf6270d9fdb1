// What the player lets the game use of her device: the camera, her pictures. The device asks her and keeps the answer.
//
//   permissions->RequestPermission("android.permission.CAMERA", "txt_permission_rationale_use_camera",
//                                  [](bool granted) { ... });
#pragma once

#include "engine/device/Device.h"
#include "studio/core/Localization.h"

namespace studio {

enum class AuthorizationType : std::int32_t { None = 0, Camera = 1, PhotoLibrary = 11, Storage = 21 };
enum class AuthorizationStatus : std::int32_t {
  NotDetermined = 0,  // never asked
  Denied = 1,         // she may be asked again
  Authorized = 2,
  DeniedAlways = 4,
};

class AndroidAuthorizationBinding : public engine::Alive {
 public:
  static constexpr const char* REQUESTED_FLAGS_KEY = "DeviceAuthorization_RequestedFlags";
  using ResultAction = engine::Device::PermissionReply;

  AuthorizationStatus GetAuthorizationStatus(AuthorizationType type) const;
  void RequestAuthorization(AuthorizationType type, ResultAction result);  // a second one takes the place of the first
  bool IsAuthorizationRequested(AuthorizationType type) const;

  // Whoever refused before hears first what it is good for, and is only asked again if she wants to.
  void RequestPermission(const std::string& permission, const std::string& rationaleKey, ResultAction result);

 private:
  void MarkAuthorizationRequested(AuthorizationType type);
  void Explain(const std::string& permission, const std::string& rationaleKey, ResultAction result);

  Inject<engine::Device> device_;
  Inject<engine::Preferences> preferences_;
  Inject<PavoLocalization> texts_;
  AuthorizationType requesting_ = AuthorizationType::None;
  ResultAction requestingResult_;
};

}  // namespace studio
