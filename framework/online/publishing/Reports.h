// What the game tells its own server about how it is played. Nobody waits for an answer.
#pragma once

#include "framework/kernel/Settings.h"
#include "framework/online/Publishing.h"
#include "framework/sync/ServerRequests.h"

namespace framework {

class FenroAnalyticsProvider {
 public:
  // Levels are numbered: a report about any other is dropped.
  void LevelReport(const std::string& levelConfigId, bool won, bool firstTime, bool firstWin, int score);
  void ReviveReport(const std::string& levelConfigId, bool rvAvailable, bool lifeAvailable, bool videoUsed,
                    bool lifeUsed, int reviveCounter, int popupType);
  void CinemaReport(const std::string& seriesId, const std::string& episodeId, const std::string& actionType,
                    int duration, const std::string& completedStatus);
  void CustomReport(const std::string& endPoint, const std::string& data);  // data as it is

 private:
  void Report(RequestType type, std::vector<Json::Member> facts);

  Inject<ConnectionHandler> server_;
  Inject<IGameDB> gameDB_;
  Inject<QVPreferences> preferences_;
};

// Events that any game may report, each with the minutes that were played.
enum class GeneralAnalyticsEvents { AdShow = 2 };

class AnalyticsEvents {
 public:
  static constexpr int MAX_REPORT_MINUTES = 300;

  void ReportGenericEvent(GeneralAnalyticsEvents event) {
    ReportGenericEvent(event == GeneralAnalyticsEvents::AdShow ? "ad_show" : "");
  }
  void ReportGenericEvent(const std::string& name, const std::vector<Json::Member>& additional = {});

 private:
  Inject<IAnalyticsService> analyticsService_;
  Inject<GameApplication> kernel_;
};

}  // namespace framework
