// The services that the start needs, with the neutral answers that hold until their subsystems bring more.
#pragma once

#include <string>

#include "engine/frame/Task.h"
#include "framework/kernel/Services.h"

namespace framework {

class ISyncService {
 public:
  virtual ~ISyncService() = default;
  // Settles when the player's data has come or will not come in time.
  virtual engine::Task<> TryConnectToServer() { return engine::Task<>::Resolved(); }
};

}  // namespace framework
