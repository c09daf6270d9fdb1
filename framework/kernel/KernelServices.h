// The services that the start needs, with the neutral answers that hold until their subsystems bring more.
#pragma once

#include <string>

#include "engine/frame/Task.h"
#include "framework/kernel/Services.h"

namespace framework {

// The player's data on the game server. Without one nothing is ever sent.
class ISyncService {
 public:
  virtual ~ISyncService() = default;
  virtual int GetMaxProgress() { return 0; }  // the highest level that was reached, on whichever device
  virtual void ReportMaxProgress(int maxProgress) {}
  virtual void SyncData() {}  // now, where it is not done by itself
  virtual void GetServerTime() {}
  // Settles when the player's data has come or will not come in time.
  virtual engine::Task<> TryConnectToServer() { return engine::Task<>::Resolved(); }
};

}  // namespace framework
