// The services that the start needs, with the neutral answers that hold until their subsystems bring more.
#pragma once

#include <string>

#include "engine/frame/Task.h"
#include "framework/kernel/Services.h"

namespace framework {

class ISceneManager : public IService {
 public:
  virtual void SwitchScene(const std::string& newScene) {}
};

class EngineSceneManager : public ISceneManager {
 public:
  explicit EngineSceneManager(GameApplication& kernel) : kernel_(kernel) {}
  void SwitchScene(const std::string& newScene) override;

 private:
  GameApplication& kernel_;
};

class IModalityManager : public IService {};
class IGeneralDialogService : public IService {};

class ISyncService {
 public:
  virtual ~ISyncService() = default;
  // Settles when the player's data has come or will not come in time.
  virtual engine::Task<> TryConnectToServer() { return engine::Task<>::Resolved(); }
};

}  // namespace framework
