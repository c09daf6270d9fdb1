// What the game is called and which version it is.
#pragma once

#include <string>

#include "engine/device/Device.h"
#include "framework/kernel/Fwd.h"

namespace framework {

class IAppInfo {
 public:
  virtual ~IAppInfo() = default;
  virtual std::string ApplicationId() const { return "NullAppInfoService"; }
  virtual std::string BundleIdentifier() const { return "NullBundleIdentifier"; }
  virtual std::string BundleVersion() const { return "0"; }
};

class AppInfoService : public IAppInfo {
 public:
  std::string ApplicationId() const override { return device_->Application().id; }
  std::string BundleIdentifier() const override { return ApplicationId(); }
  std::string BundleVersion() const override { return device_->Application().version; }

 private:
  Inject<engine::Device> device_;
};

}  // namespace framework
