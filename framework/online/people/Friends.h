// How the player's friends did in each level, as the game server knows it. Only it writes these rows.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "framework/data/Models.h"

namespace framework {

struct ScoreData {
  std::string playerId;
  int score = 0;
  FIELDS(ScoreData, playerId, score)
};

struct RelationshipScoreStateData {
  static constexpr std::string_view GetTableName() { return "relationship_score_state"; }
  const std::string& GetId() const { return id; }
  std::string id;  // of the level
  std::vector<ScoreData> scores;
  FIELDS(RelationshipScoreStateData, id, scores)
};

class RelationshipScoreStateModel : public SharedStateModel<RelationshipScoreStateData> {
 public:
  std::vector<ScoreData> GetScores(std::string_view levelConfigId) const {  // none when nobody was asked yet
    const auto row = GetSharedStateItem(levelConfigId);
    return row ? row->scores : std::vector<ScoreData>();
  }
};

struct RelationshipsScoresUpdateSignal : engine::Signal<const std::set<std::string>& /*levels*/> {};

}  // namespace framework
