// Draws what the device has to say to the player: alerts, questions for a permission and short notices. It needs
// nothing of the game but its interface, so it also serves when the game cannot start.
#pragma once

#include <string>

#include "engine/device/Device.h"

namespace engine {

class World;

class DeviceDialogs {
 public:
  DeviceDialogs(World& world, DesktopDevice& device);
  DeviceDialogs(const DeviceDialogs&) = delete;

 private:
  void ShowAlert(const Alert& alert, const Device::AlertReply& reply);
  void AskPermission(const std::string& name, const Device::PermissionReply& reply);
  void ShowToast(const std::string& text);

  World& world_;
  const Device& device_;
  Connection alerts_, permissions_, toasts_;
};

}  // namespace engine
