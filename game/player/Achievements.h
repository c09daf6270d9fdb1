// What the player is honoured for: five things that are counted, each with three goals. The counts are in the game's
// record; here stands which goals the platform has been told of.
#pragma once

#include "framework/data/Models.h"
#include "game/Fwd.h"

namespace game {

enum class Achievement { FashionDesigner, ShowExpert, OrderCollector, VestraBuilder, MaterialBuyer };

// A goal was reached: whoever speaks to the platform reports it as complete. By its name in the table of achievements.
struct AchievementReachedSignal : engine::Signal<const std::string&> {};

struct GameCenterRecordData {
  static constexpr std::string_view GetStateName() { return "GameCenterRecord"; }
  engine::OrderedMap<std::string, std::vector<int>> m_CountData;  // what is counted to the goals reached
  FIELDS(GameCenterRecordData, m_CountData)
};

class GameCenterData : public framework::StateModel<GameCenterRecordData> {
 public:
  void AddUserData(Achievement achievement, int count);  // the new count; each goal is told once
  void ReportAgain();  // all that were ever reached, when the player has signed in at last

 private:
  Inject<AchievementReachedSignal> reached_;
};

}  // namespace game
