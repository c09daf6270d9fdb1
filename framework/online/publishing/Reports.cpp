#include "framework/online/publishing/Reports.h"

#include "engine/device/Log.h"
#include "engine/frame/World.h"
#include "framework/data/Parse.h"
#include "framework/kernel/GameApplication.h"

namespace framework {

void FenroAnalyticsProvider::Report(RequestType type, std::vector<Json::Member> facts) {
  Json body = Json::MakeObject({{"playerId", preferences_->GetValue("playerId", "0")},
                                {"createdDate", gameDB_->LoadSyncInfo("createdDate")},
                                {"configVersion", gameDB_->LoadSyncInfo("configVersion")},
                                {"platform", "Android"}});
  for (auto& [name, value] : facts) body.Set(name, std::move(value));
  server_->SendRequest(type, {}, body.Write());
}

void FenroAnalyticsProvider::LevelReport(const std::string& levelConfigId, bool won, bool firstTime, bool firstWin,
                                         int score) {
  if (const auto level = ParseNumber<int>(levelConfigId))
    Report(RequestType::LevelReport,
           {{"level", *level}, {"win", won}, {"firstTime", firstTime}, {"firstWin", firstWin}, {"score", score}});
}

void FenroAnalyticsProvider::ReviveReport(const std::string& levelConfigId, bool rvAvailable, bool lifeAvailable,
                                          bool videoUsed, bool lifeUsed, int reviveCounter, int popupType) {
  if (const auto level = ParseNumber<int>(levelConfigId))
    Report(RequestType::ReviveReport, {{"level", *level},
                                       {"videoAvailable", rvAvailable},
                                       {"lifeAvailable", lifeAvailable},
                                       {"videoUsed", videoUsed},
                                       {"lifeUsed", lifeUsed},
                                       {"nothingUsed", !videoUsed && !lifeUsed},
                                       {"ReviveCounter", reviveCounter},
                                       {"popupType", popupType}});
}

void FenroAnalyticsProvider::CinemaReport(const std::string& seriesId, const std::string& episodeId,
                                          const std::string& actionType, int duration,
                                          const std::string& completedStatus) {
  Report(RequestType::CinemaReport, {{"seriesId", seriesId},
                                     {"episodeId", episodeId},
                                     {"actionType", actionType},
                                     {"duration", duration},
                                     {"completedStatus", completedStatus}});
}

void FenroAnalyticsProvider::CustomReport(const std::string& endPoint, const std::string& data) {
  if (endPoint.empty()) return engine::Error("Custom end point missing for a custom analytics report");
  server_->SendRequest(RequestType::CustomReport, {{"endPoint", endPoint}}, data);
}

void AnalyticsEvents::ReportGenericEvent(const std::string& name, const std::vector<Json::Member>& additional) {
  const int minutes = static_cast<int>(kernel_->GetWorld().clock.RealTime() / 60);
  Json parameters = Json::MakeObject({{"game_time", std::min(minutes, MAX_REPORT_MINUTES)}});
  for (const auto& [key, value] : additional) {
    Debugger::Assert(!parameters.Find(key), key + " is reported already");
    parameters.Set(key, value);
  }
  analyticsService_->LogEvent(0, name, parameters, false);
}

}  // namespace framework
