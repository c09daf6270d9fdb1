// Which parts of her device the player lets the game use.
//
//   permissions.RequestPermissions({"android.permission.CAMERA"}).Then(this, [](const auto& result) { ... });
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/frame/Task.h"

namespace engine {
struct Machine;
}

namespace framework {

struct PermissionRequestResult {
  std::vector<std::pair<std::string, bool>> permissions;  // by name, and whether it was granted

  static PermissionRequestResult Create(const std::vector<std::string>& perms, const std::vector<bool>& isGranted);
  bool IsGranted(std::string_view permission) const;
};

class WexoAndroidPermissionsWrapper {
 public:
  explicit WexoAndroidPermissionsWrapper(const engine::Machine& machine) : machine_(machine) {}

  bool IsPermissionGranted(const std::string& permission) const;
  bool ShouldShowRequestPermissionRationale(const std::string& permission) const;  // refused, and may be asked again
  engine::Task<PermissionRequestResult> RequestPermissions(const std::vector<std::string>& permissions) const;

 private:
  const engine::Machine& machine_;
};

using IAndroidPermissionWrapper = WexoAndroidPermissionsWrapper;  // the name by which everybody asks for it

}  // namespace framework
