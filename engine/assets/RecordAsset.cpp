#include "engine/assets/RecordAsset.h"

#include "engine/device/Log.h"

namespace engine {

std::optional<Json> ReadJsonAsset(const Assets& assets, const std::string& file, Json::Grammar grammar) {
  const auto text = assets.ReadFile(file);
  if (!text) return std::nullopt;
  try {
    return Json::Parse(*text, grammar);
  } catch (const Json::Fault& fault) {
    Warn("{}:{}: {}", file, fault.line, fault.what());
    return std::nullopt;
  }
}

void WarnOf(const std::string& file, const Reading& reading) {
  for (const auto& [line, what] : reading.problems) Warn("{}:{}: {}", file, line, what);
}

}  // namespace engine
