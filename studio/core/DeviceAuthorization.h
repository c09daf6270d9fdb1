// What the player lets the game use of her device: the camera, her pictures. The device asks her and keeps the answer.
//
//   permissions->RequestPermission("android.permission.CAMERA", "txt_permission_rationale_use_camera",
//                                  [](bool granted) { ... });
#pragma once

#include "engine/device/Device.h"
#include "framework/online/Permissions.h"
#include "studio/Fwd.h"

namespace studio {

enum class AuthorizationType : std::int32_t { None = 0, Camera = 1, PhotoLibrary = 11, Storage = 21 };
ENUM_NAMES(AuthorizationType, None, Camera, PhotoLibrary, Storage)
enum class AuthorizationStatus : std::int32_t {
  NotDetermined = 0,  // never asked
  Denied = 1,         // she may be asked again
  Authorized = 2,
  DeniedAlways = 4,
};

struct PermissionsResult {
  int requestCode = 0;  // as it was given with the request
  std::vector<std::string> permissions;
  std::vector<bool> grantResults;  // one for each
};

// Also serves before there is anything to inject.
class AndroidAuthorizationBinding : public engine::Alive {
 public:
  static constexpr int DEFAULT_REQUEST_CODE = 10000;
  static constexpr const char *REQUESTED_FLAGS_KEY = "DeviceAuthorization_RequestedFlags",
                              *REFUSED_FLAGS_KEY = "PermissionRequestFlag";
  using ResultAction = engine::Device::PermissionReply;

  explicit AndroidAuthorizationBinding(const engine::Machine& machine) : machine_(machine), permissions_(machine) {}

  AuthorizationStatus GetAuthorizationStatus(AuthorizationType type) const;
  void RequestAuthorization(AuthorizationType type, ResultAction result);  // a second one takes the place of the first
  bool IsAuthorizationRequested(AuthorizationType type) const;

  // Whoever refused before hears first what it is good for, and is only asked again if she wants to. What is vital is
  // asked for until it is granted; who refuses it for good leaves the game.
  enum class Need { Optional, Vital };
  void RequestPermission(const std::string& permission, const std::string& rationaleKey, ResultAction result,
                         Need need = Need::Optional);

  // Several at once, by their names. The answer goes to all that listen.
  bool CheckSelfPermission(const std::string& permission) const { return permissions_.IsPermissionGranted(permission); }
  bool ShouldShowRequestPermissionRationale(const std::string& permission) const {
    return permissions_.ShouldShowRequestPermissionRationale(permission);
  }
  void RequestPermissions(const std::vector<std::string>& permissions, int requestCode);
  Event<const PermissionsResult&> requestPermissionsResultEvent;

 private:
  struct Question {
    std::string permission, rationaleKey;
    ResultAction result;
    Need need;
  };
  void Ask(const Question& question);
  void Explain(const Question& question, bool isRefusedForGood);
  void onRequestPermissionsResult(const PermissionsResult& result);
  void MarkAuthorizationRequested(AuthorizationType type);

  const engine::Machine& machine_;
  framework::IAndroidPermissionWrapper permissions_;
  AuthorizationType _requestingAuthorizationType = AuthorizationType::None;
  ResultAction _requestingResultAction;
};

}  // namespace studio
