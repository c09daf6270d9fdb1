#include "framework/kernel/Resources.h"

#include "engine/assets/RecordAsset.h"
#include "engine/device/Device.h"
#include "framework/kernel/GameApplication.h"

namespace framework {

std::vector<std::string> FrameworkFolders(const World& world) {
  constexpr const char* platforms[] = {"Desktop", "Android", "Ios"};
  const std::string platform = platforms[static_cast<int>(world.machine.device->Platform())];
  return {platform + "/LocalFramework", "LocalFramework", platform + "/Framework", "Framework"};
}

ConfigurationServiceAdaptor::ConfigurationServiceAdaptor(GameApplication& kernel) : world_(kernel.GetWorld()) {}

DataElement ConfigurationServiceAdaptor::GetConfiguration(const std::string& id) {
  const auto [place, isNew] = texts_.try_emplace(id, DataElement::Null());
  DataElement& merged = place->second;
  if (!isNew || !world_.assets) return merged;
  for (const std::string& folder : FrameworkFolders(world_)) {
    const std::string file = "resources/" + folder + "/Config/" + (id.empty() ? "gameConfig" : id) + ".json";
    const auto text = engine::ReadJsonAsset(*world_.assets, file, Json::Grammar::Settings);
    if (!text) continue;
    const DataElement element = DataElement::FromJson(*text);
    if (merged.IsNull()) merged = element;
    merged.Merge(element);
  }
  return merged;
}

std::string ConfigurationService::GetConfigParam(const std::string& key) const {
  const DataElement connection = texts_->GetConfiguration("connection");
  return connection.ContainsKey(key) ? connection[key].ToString() : "N/A";
}

void LoadLoggerConfig(IConfigurationService& texts) {
  const DataElement thresholds = texts.GetConfiguration("logger");
  if (thresholds.IsNull()) return;
  const int all = thresholds.ContainsKey(CoreLogger::defaultModule)
                      ? CoreLogger::ParseSeverity(thresholds[CoreLogger::defaultModule].ToString())
                      : 0;
  for (const std::string& module : CoreLogger::Modules()) CoreLogger::SetThreshold(module, all);
  for (const auto& [module, severity] : thresholds.GetDataPairs())
    CoreLogger::SetThreshold(module, CoreLogger::ParseSeverity(severity.ToString()));
}

}  // namespace framework
