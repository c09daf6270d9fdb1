// The publisher's core services over its plugin. They serve where the data names them: see ServiceProviders.
#pragma once

#include <string>
#include <vector>

#include "framework/kernel/Settings.h"
#include "framework/kernel/Views.h"
#include "framework/online/PublisherPlugin.h"
#include "framework/online/Publishing.h"

namespace engine {
class Device;
class WallClock;
}  // namespace engine

namespace framework {

struct WexoSessionStartSignal : engine::Signal<> {};
struct WexoRestartAppSignal : engine::Signal<> {};

class WexoCoreInitializer : public IWexoCoreInitializer {
 public:
  engine::Task<> Init() override;

 private:
  Inject<QVPCore> core_;
  Inject<WexoSessionStartSignal> wexoSessionStartSignal_;
  Connection sessions_;
};

class WexoCoreServices : public IWexoCoreServices {
 public:
  bool OnBackPressed() override { return core_->OnBackPressed(); }

 private:
  Inject<QVPCore> core_;
};

class WexoCrashTools : public ICrashTools {
 public:
  void AddBreadCrumb(const std::string& crumb) override { tool_->AddBreadCrumb(crumb); }
  void ClearAllBreadCrumbs() override { tool_->ClearAllBreadCrumbs(); }

 private:
  Inject<QVPCrashTool> tool_;
};

enum class AudienceMode { NON_CHILDREN, CHILDREN, MIXED_NON_CHILDREN, MIXED_CHILDREN, MIXED_UNKNOWN };

// How old the player is, as he told.
class WexoAudienceProvider {
 public:
  void SetBirthYear(int birthYear);
  void SetAge(int age);
  int GetAge() const;  // -1 when he has not
  AudienceMode GetAudienceMode() const;

 private:
  Inject<QVPreferences> preferences_;
  Inject<QVPPrivacySettings> privacy_;
  Inject<engine::WallClock> clock_;
};

using IAudience = WexoAudienceProvider;  // the name by which everybody asks for it

// Starts the publisher's plugin; the start waits for it, but not for ever.
class SetupWexoCommand : public GameCommand<> {
 public:
  void Execute() override;

 private:
  Inject<IWexoCoreInitializer> wexoCoreInitializer_;
  Inject<GameApplication> kernel_;
};

}  // namespace framework
