// What the machine below the game offers besides files and the web. The bodies here are those of a device that has
// nothing to say and refuses nothing; DesktopDevice is the one that players have.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

#include "engine/data/Rect.h"
#include "engine/device/Files.h"
#include "engine/device/Preferences.h"
#include "engine/object/Event.h"

namespace engine {

enum class PlatformKind : std::uint8_t { Desktop, Android, Ios };

struct ApplicationInfo {
  std::string id, name, version;
};

struct Alert {
  std::string title, message;
  std::string button, otherButton = {};  // one button when the other is empty
};
enum class AlertAnswer : std::uint8_t { Button, OtherButton, Cancelled };

class Device {
 public:
  using AlertReply = std::function<void(AlertAnswer)>;
  using PermissionReply = std::function<void(bool granted)>;

  virtual ~Device() = default;

  virtual PlatformKind Platform() const { return PlatformKind::Desktop; }
  virtual ApplicationInfo Application() const { return {}; }
  virtual std::string Model() const { return "Desktop"; }
  virtual std::string SystemText() const { return ""; }
  virtual std::string LanguageTag() const { return "en-US"; }
  virtual int MemoryMegabytes() const { return 4096; }
  virtual Margins SafeMargins() const { return {}; }  // pixels that notches and corners take from the screen

  // Replies come once, on the game's thread, perhaps inside the call.
  virtual void ShowAlert(const Alert& alert, AlertReply reply) { reply(AlertAnswer::Cancelled); }
  virtual void ShowToast(std::string_view text) {}

  virtual bool HasPermission(std::string_view name) const { return true; }
  // Refused once before: say why it is needed, then ask again.
  virtual bool ShouldExplainPermission(std::string_view name) const { return false; }
  virtual void RequestPermission(std::string_view name, PermissionReply reply) { reply(true); }
  virtual void OpenSettings() {}

  virtual bool OpenPage(std::string_view address) { return false; }
  virtual bool SaveToGallery(const std::filesystem::path& image, std::string_view title) { return false; }
};

// Alerts, permissions and toasts have no window of their own: the interface listens to the events and draws them.
class DesktopDevice : public Device {
 public:
  // Pages of a game played by script are named in the log instead of opened, and its language is always English.
  enum class Run : std::uint8_t { Played, Scripted };

  DesktopDevice(ApplicationInfo application, Paths paths, Preferences& preferences, Run run = Run::Played);

  // Without a listener an alert counts as cancelled and a permission as granted.
  Event<const Alert&, const AlertReply&> AlertAsked;
  Event<const std::string&, const PermissionReply&> PermissionAsked;
  Event<const std::string&> ToastShown;

  ApplicationInfo Application() const override { return application_; }
  std::string Model() const override;
  std::string SystemText() const override;
  std::string LanguageTag() const override;
  int MemoryMegabytes() const override;

  void ShowAlert(const Alert& alert, AlertReply reply) override;
  void ShowToast(std::string_view text) override { ToastShown(std::string(text)); }

  // As on a phone: who refuses twice is not asked again until he opens the settings.
  bool HasPermission(std::string_view name) const override;
  bool ShouldExplainPermission(std::string_view name) const override;
  void RequestPermission(std::string_view name, PermissionReply reply) override;
  void OpenSettings() override { settingsOpened_ = true; }

  bool OpenPage(std::string_view address) override;
  bool SaveToGallery(const std::filesystem::path& image, std::string_view title) override;

 private:
  ApplicationInfo application_;
  Paths paths_;
  Preferences& preferences_;
  Run run_;
  bool settingsOpened_ = false;
};

}  // namespace engine
