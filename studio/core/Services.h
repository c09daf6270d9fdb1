// Small services of the studio that need no more than a few lines each.
#pragma once

#include <filesystem>

#include "engine/device/Files.h"
#include "framework/online/PublisherPlugin.h"
#include "framework/online/Publishing.h"
#include "studio/Fwd.h"

namespace studio {

// Any record as a file. Missing folders are made; what the file held before stays until the new text is whole. Throws
// std::system_error.
template <class T>
void SaveToJsonFile(const T& record, const std::filesystem::path& fullPath,
                    Json::Layout layout = Json::Layout::Compact) {
  engine::WriteFile(fullPath, engine::ToText(record, layout));
}

// Events for those who watch how the game is played.
class PavoFlurry {
 public:
  void LogEventDeltaDNA(const std::string& eventName, const Json& eventParams = Json::MakeObject()) {
    analytics_->LogEvent(framework::QVPAnalytics::DeltaDNA, eventName, eventParams, false);
  }

 private:
  Inject<framework::IAnalyticsService> analytics_;
};

}  // namespace studio
