// What the framework finds by name in the shipped data. Four folders are looked through, from the most special to the
// most general, so that a build can replace one thing for its platform or for itself alone:
// <platform>/LocalFramework, LocalFramework, <platform>/Framework, Framework.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/frame/World.h"
#include "framework/data/DataElement.h"
#include "framework/kernel/Logger.h"
#include "framework/kernel/Services.h"

namespace framework {

std::vector<std::string> FrameworkFolders(const World& world);

template <class T>
std::shared_ptr<T> FindFrameworkResource(const World& world, const std::string& name) {
  const auto folders = FrameworkFolders(world);
  for (std::size_t i = 0; i < folders.size(); ++i) {
    if (auto found = world.assets->Find<T>(folders[i] + "/" + name)) return found;
    if (i + 1 < folders.size())
      CoreLogger::LogInfo(LoggerModules::GameApplication, "resource {0} not found in {1}, looking in {2}...", name,
                          folders[i], folders[i + 1]);
  }
  return nullptr;
}

template <class T>
std::shared_ptr<T> LoadFrameworkResource(const World& world, const std::string& name) {
  auto found = FindFrameworkResource<T>(world, name);
  if (!found)
    CoreLogger::LogWarning(LoggerModules::GameApplication, "resource {0} not found in framework paths!", name);
  return found;
}

// Texts of settings by id.
class IConfigurationService : public IService {
 public:
  virtual DataElement GetConfiguration(const std::string& id) { return DataElement::Null(); }  // when there is none
};

// Reads Config/<id> from all four folders: for each key of the text the most special folder that has it counts. A
// malformed text is told with file and line, and the others serve. Read once a run.
class ConfigurationServiceAdaptor : public IConfigurationService {
 public:
  explicit ConfigurationServiceAdaptor(GameApplication& kernel);
  DataElement GetConfiguration(const std::string& id) override;

 private:
  World& world_;
  std::unordered_map<std::string, DataElement> texts_;
};

// The settings of the game server.
class ConfigurationService {
 public:
  std::string GetServerUrl() const { return GetConfigParam("server"); }
  std::string GetConfigParam(const std::string& key) const;  // "N/A" when it is not set

 private:
  Inject<IConfigurationService> texts_;
};

// Thresholds of the log's modules, from Config/logger.
void LoadLoggerConfig(IConfigurationService& texts);

}  // namespace framework
