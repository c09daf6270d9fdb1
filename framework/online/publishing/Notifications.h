// Reminders that the device would show while the game is away. This one shows none: they are kept until the game ends.
#pragma once

#include <vector>

#include "engine/device/Clock.h"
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
  virtual const std::vector<LocalGameNotification>& Pending() const { return pending_; }

 private:
  std::vector<LocalGameNotification> pending_;
};

}  // namespace framework
