// What the game's own names for leaderboards and achievements stand for on the platform that it runs on. A row's store
// is "google", "ios" or "all".
#pragma once

#include "engine/device/Device.h"
#include "framework/data/Models.h"

namespace framework {

struct LeaderboardConfigData {
  static constexpr std::string_view GetTableName() { return "leaderboard_config"; }
  const std::string& GetId() const { return id; }

  std::string id, name, leaderboardId, store;
  FIELDS(LeaderboardConfigData, id, name, leaderboardId, store)
};

struct AchievementsConfigData {
  static constexpr std::string_view GetTableName() { return "achievement_config"; }
  const std::string& GetId() const { return id; }

  std::string id, name, achievementId;
  int progress = 0;
  std::string store;
  FIELDS(AchievementsConfigData, id, name, achievementId, progress, store)
};

template <class T>
class PlatformConfigModel : public ConfigModel<T> {
 public:
  std::string GetStoreType() const { return device_->Platform() == engine::PlatformKind::Android ? "google" : "ios"; }

 protected:
  std::string IdOf(const std::string& name, std::string T::* platformId) const {
    const auto found = std::ranges::find_if(this->_configs, [&](const T& row) {
      return row.name == name && (row.store == "all" || row.store == GetStoreType());
    });
    return found == this->_configs.end() ? "" : (*found).*platformId;
  }

 private:
  Inject<engine::Device> device_;
};

class LeaderboardConfigModel : public PlatformConfigModel<LeaderboardConfigData> {
 public:
  std::string GetLeaderboardId(const std::string& name) const {
    return IdOf(name, &LeaderboardConfigData::leaderboardId);
  }
};

class AchievementsConfigModel : public PlatformConfigModel<AchievementsConfigData> {
 public:
  std::string GetAchievementId(const std::string& name) const {
    return IdOf(name, &AchievementsConfigData::achievementId);
  }
};

}  // namespace framework
