// Reminders that the device would show while the game is away. This one shows none: they are kept until the game ends.
#pragma once

#include <deque>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "engine/device/Clock.h"
#include "engine/inject/Command.h"
#include "engine/object/Component.h"
#include "framework/kernel/Services.h"

namespace framework {

struct LocalGameNotification {
  std::string Title, Body, Image;
  engine::DateTime Time;
};

class ILocalNotificationServices : public IService {
 public:
  virtual const LocalGameNotification& Schedule(const std::string& title, const std::string& body,
                                                const std::string& image, engine::DateTime time) {
    return pending_.emplace_back(title, body, image, time);
  }
  virtual const std::deque<LocalGameNotification>& Pending() const { return pending_; }

 private:
  std::deque<LocalGameNotification> pending_;  // whoever planned one may keep it
};

// The same on the kernel's object, where a device that shows them would serve.
class EngineNotifications : public Component, public ILocalNotificationServices {};

// One that the device has shown.
struct NotificationData {
  std::string title, text;
  int id = 0;
  engine::OrderedMap<std::string, std::string> userData;
};
struct NotificationClickedSignal : engine::Signal<const NotificationData&> {};
struct NotificationsReceivedSignal : engine::Signal<const std::vector<NotificationData>&> {};

}  // namespace framework
