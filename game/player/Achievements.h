// What the player is honoured for: five things that are counted, each with three goals in a table. The counts are in
// the game's record; here stands which goals the platform has been told of.
#pragma once

#include "framework/data/Models.h"
#include "game/tables/RewardTables.h"

namespace game {

enum class Achievement { FashionDesigner, ShowExpert, OrderCollector, VestraBuilder, MaterialBuyer };

// A goal was reached: whoever speaks to the platform reports it as complete. By its name in the table of achievements.
struct AchievementReachedSignal : engine::Signal<const std::string&> {};

// Her score for one of the platform's leaderboards, by the game's own name for it.
struct LeaderBoardScoreSignal : engine::Signal<const std::string&, int> {};

// A list of different things that has grown.
struct GameHistroyData {
  std::string name;  // of what is counted
  int start = 0, end = 0;
};

struct GameCenterRecordData {
  static constexpr std::string_view GetStateName() { return "GameCenterRecord"; }
  engine::OrderedMap<std::string, std::vector<std::string>> m_HistoryData;  // things that count once each
  engine::OrderedMap<std::string, std::vector<int>> m_CountData;            // what is counted to the goals reached
  FIELDS(GameCenterRecordData, m_HistoryData, m_CountData)
};

class GameCenterData : public framework::StateModel<GameCenterRecordData> {
 public:
  void AddUserData(Achievement achievement, int count);  // the new count; each goal is told once
  // Where only different things count: those that are new, and the goals that they reach.
  void AddUserData(Achievement achievement, const std::vector<std::string>& items);
  void UpdateAchievement(const GameHistroyData& change);
  void ReportAgain();  // all that were ever reached, when the player has signed in at last
  void SendLeaderBoard(int score) { scored_->Dispatch("leaderboard_diy_fashion", score); }

 private:
  int Goal(std::size_t achievement, std::size_t tier) const;

  Inject<GLD_AchievementConfigData> goals_;
  Inject<AchievementReachedSignal> reached_;
  Inject<LeaderBoardScoreSignal> scored_;
};

}  // namespace game
