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

const Json& IConfigurationService::GetConfiguration(const std::string& id) {
  static const Json none;
  return none;
}

ConfigurationServiceAdaptor::ConfigurationServiceAdaptor(GameApplication& kernel) : world_(kernel.GetWorld()) {}

const Json& ConfigurationServiceAdaptor::GetConfiguration(const std::string& id) {
  const auto [place, isNew] = texts_.try_emplace(id);
  Json& merged = place->second;
  if (!isNew || !world_.assets) return merged;
  for (const std::string& folder : FrameworkFolders(world_)) {
    const std::string file = "resources/" + folder + "/Config/" + (id.empty() ? "gameConfig" : id) + ".json";
    const auto text = engine::ReadJsonAsset(*world_.assets, file);
    if (!text) continue;
    if (merged.IsNull()) merged = Json::MakeObject();
    for (const auto& [key, value] : text->Members())
      if (!merged.Find(key)) merged.Set(key, value);
  }
  return merged;
}

std::string TextOf(const Json& value) {
  if (value.IsText()) return value.AsText();
  if (value.IsBool()) return value.AsBool() ? "True" : "False";
  return value.IsNull() ? "" : value.Write();
}

std::string ConfigurationService::GetConfigParam(const std::string& key) const {
  const Json* value = texts_->GetConfiguration("connection").Find(key);
  return value ? TextOf(*value) : "N/A";
}

void LoadLoggerConfig(IConfigurationService& texts) {
  const Json& thresholds = texts.GetConfiguration("logger");
  if (thresholds.IsNull()) return;
  const Json* base = thresholds.Find(CoreLogger::defaultModule);
  const int all = base ? CoreLogger::ParseSeverity(TextOf(*base)) : 0;
  for (const std::string& module : CoreLogger::Modules()) CoreLogger::SetThreshold(module, all);
  for (const auto& [module, severity] : thresholds.Members())
    CoreLogger::SetThreshold(module, CoreLogger::ParseSeverity(TextOf(severity)));
}

}  // namespace framework
