// Teams of players, whose scores the game server adds up and resets every day.
//
//   teams->JoinTeam(id).Then(this, [](const TeamStateData& mine) { ... });
//   teams->UpdateTeamScore(points).Then(this, [](int total) { ... });
#pragma once

#include "framework/data/ConfigModels.h"
#include "framework/kernel/Views.h"
#include "framework/online/live/Matches.h"
#include "framework/online/people/Countries.h"
#include "framework/sync/PlayerInfo.h"
#include "framework/sync/ServerTime.h"

namespace framework {

enum class TeamMedalType { gold, silver, bronze };
ENUM_NAMES(TeamMedalType, gold, silver, bronze)

struct TeamInfo {
  std::string id, name;
  int fansCount = 0;
  std::string countryId;
  std::vector<AssetData> assets;
  FIELDS(TeamInfo, id, name, fansCount, countryId, assets)
};

struct TeamData {
  std::string id;
  TeamInfo teamInfo;
  int fansCount = 0, score = 0, rankChange = 0;
  std::vector<GenericPropertyData> properties;
  FIELDS(TeamData, id, teamInfo, fansCount, score, rankChange, properties)

  GenericPropertyData GetProperty(std::string_view propertyId) const;  // a blank one when there is none
  int GetMedals(TeamMedalType medalType) const;
};

struct TeamStateData {
  static constexpr std::string_view GetStateName() { return "teamState"; }
  TeamInfo teamInfo;  // without an id: she is in none
  std::int64_t id = 0;
  int score = 0, fansCount = 0;
  std::string playerName, playerImage;
  FIELDS(TeamStateData, teamInfo, id, score, fansCount, playerName, playerImage)
};

struct TopData {  // ids, the best first
  std::vector<std::string> topPlayers, topTeams;
  FIELDS(TopData, topPlayers, topTeams)
};

struct TeamStateUpdatedSignal : engine::Signal<> {};
struct TeamScoreUpdatedSignal : engine::Signal<int> {};

// The team of the player, and what she did for it.
class TeamStateModel : public StateModel<TeamStateData> {
 public:
  bool PlayerHasATeam() const { return !_data.teamInfo.id.empty(); }
  const std::string& GetTeamId() const { return _data.teamInfo.id; }
  const std::string& GetTeamName() const { return _data.teamInfo.name; }
  const std::string& GetTeamCountry() const { return _data.teamInfo.countryId; }
  int GetScore() const { return _data.score; }
  const std::string& GetPlayerName() const { return _data.playerName; }
  bool SetPlayerName(std::string name) { return Store(_data.playerName, std::move(name)); }
  bool SetScore(int score) { return score > _data.score && Store(_data.score, score); }  // only goes up
  bool SetState(TeamStateData record);

 protected:
  void PerformAfterSync() override { (*teamStateUpdatedSignal_)(); }

 private:
  Inject<TeamStateUpdatedSignal> teamStateUpdatedSignal_;
};

// Whatever the server does not answer as expected is a rejection.
class TeamSyncService : public Tagged, public engine::Alive {
 public:
  template <class T>
  using Task = engine::Task<T>;
  using Teams = std::vector<TeamData>;

  Task<Teams> GetTeamsByName(const std::string& namePrefix);
  Task<Teams> GetTopTeams(bool calcRankChanges);
  Task<std::vector<TeamStateData>> GetTeamTopPlayers();     // of her team
  Task<TopData> RefreshTopIds();                            // in the country of her team, or in her own
  Task<RankChange> CheckRankChanges();                      // since the last call
  Task<TeamStateData> JoinTeam(const std::string& teamId);  // one at a time; without an id the server chooses
  Task<TeamData> GetTeamData(const std::string& teamId);    // a rejection names the last known score of her team
  Task<int> UpdateTeamScore(int scoreToAdd);                // counts once, even when the answer gets lost
  engine::Ticks TimeUntilNextTeamScoreReset() const;

 private:
  using Values = ConnectionHandler::Values;
  template <class T, class Accept>
  Task<T> Ask(const char* handler, RequestType type, const Values& values, Accept accept);
  void AskTopIds(const std::string& country, const Task<TopData>& top);
  RankChange Compare(const TopData& top);
  void NotifyTeamScoreIsUpdated(const std::string& teamId, int teamScore);

  Inject<TeamStateModel> teamStateModel_;
  Inject<SocialStateModel> socialStateModel_;
  Inject<ConnectionHandler> connectionHandler_;
  Inject<RegionalService> regionalService_;
  Inject<PlayerInfoService> playerInfoService_;
  Inject<ServerTime> serverTime_;
  Inject<engine::WallClock> clock_;
  Inject<GeneralParameterConfigModel> generalParameters_;
  Inject<QVPreferences> preferences_;
  Inject<TeamScoreUpdatedSignal> teamScoreUpdatedSignal_;
  Inject<RankChangedSignal> rankChangedSignal_;
  Task<TeamStateData> joining_ = Task<TeamStateData>::Resolved();
  std::optional<RankChange> ranks_;
  std::string rankedTeam_;  // whose ranks they are
};

using ITeamSyncService = TeamSyncService;

// Brings the player's score in the match to her team. For the game to bind to the end of a match.
class RefreshTeamStateCommand : public GameCommand<> {
 public:
  void Execute() override;

 private:
  Inject<TeamSyncService> teamSyncService_;
  Inject<TeamStateModel> teamStateModel_;
  Inject<MatchStateModel> matchStateModel_;
};

}  // namespace framework
