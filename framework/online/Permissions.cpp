#include "framework/online/Permissions.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/device/Machine.h"

namespace framework {

PermissionRequestResult PermissionRequestResult::Create(const std::vector<std::string>& perms,
                                                        const std::vector<bool>& isGranted) {
  PermissionRequestResult result;
  for (std::size_t i = 0; i < perms.size(); ++i) result.permissions.emplace_back(perms[i], isGranted.at(i));
  return result;
}

bool PermissionRequestResult::IsGranted(std::string_view permission) const {
  const auto found = std::ranges::find(permissions, permission, &std::pair<std::string, bool>::first);
  return found != permissions.end() && found->second;
}

bool WexoAndroidPermissionsWrapper::IsPermissionGranted(const std::string& permission) const {
  return machine_.device->HasPermission(permission);
}

bool WexoAndroidPermissionsWrapper::ShouldShowRequestPermissionRationale(const std::string& permission) const {
  return machine_.device->ShouldExplainPermission(permission);
}

namespace {

// She is asked for one after the other.
void Ask(const std::shared_ptr<engine::Device>& device, const std::vector<std::string>& permissions,
         const std::vector<bool>& soFar, const engine::Task<PermissionRequestResult>& result) {
  if (soFar.size() == permissions.size()) return result.Resolve(PermissionRequestResult::Create(permissions, soFar));
  device->RequestPermission(permissions[soFar.size()], [=](bool isGranted) {
    std::vector<bool> next = soFar;
    next.push_back(isGranted);
    Ask(device, permissions, next, result);
  });
}

}  // namespace

engine::Task<PermissionRequestResult> WexoAndroidPermissionsWrapper::RequestPermissions(
    const std::vector<std::string>& permissions) const {
  engine::Log("WexoAndroidPermissionsWrapper: RequestPermissions: {}", fmt::join(permissions, ", "));
  const engine::Task<PermissionRequestResult> result;
  Ask(machine_.device, permissions, {}, result);
  return result;
}

}  // namespace framework
