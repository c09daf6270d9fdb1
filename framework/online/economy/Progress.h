// How far the player has come: levels, experience, ranks and free counters, and the best match of each level. All of it
// may be asked for as a restriction.
#pragma once

#include "framework/kernel/Signals.h"
#include "framework/online/economy/Currency.h"
#include "framework/online/economy/Inventory.h"

namespace framework {

struct ProgressStateData {
  static constexpr std::string_view GetStateName() { return "progressState"; }
  int maxLevel = 0, xp = 0, topScore = 0;
  int rankIndex = 0;
  std::vector<GameElementData> progress;
  FIELDS(ProgressStateData, maxLevel, xp, topScore, rankIndex, progress)
};

// By these names a restriction asks for the numbers of the record; any other name is a counter.
enum class ProgressType { maxLevel, rank, xp, topScore };
ENUM_NAMES(ProgressType, maxLevel, rank, xp, topScore)

struct RankConfigData {
  static constexpr std::string_view GetTableName() { return "rank_config"; }
  const std::string& GetId() const { return id; }

  std::string id;
  int index = 0;
  std::string name;
  int xp = 0;  // who has more than this has reached it
  std::string rankUpTextId;
  std::vector<GameElementData> restrictions;
  std::vector<GenericPropertyData> properties;
  FIELDS(RankConfigData, id, index, name, xp, rankUpTextId, restrictions, properties)
};

class RankConfigModel : public ConfigModel<RankConfigData> {
 public:
  std::optional<RankConfigData> GetRank(std::string_view id) const;
  std::optional<RankConfigData> GetRankForXp(int xp) const;
  std::vector<RankConfigData> GetRanks() const;  // by their index
  const std::string& GetName(std::string_view id) const { return Find(id).name; }
  int GetXp(std::string_view id) const { return Find(id).xp; }
  const std::string& GetRankUpTextId(std::string_view id) const { return Find(id).rankUpTextId; }
  int GetIndex(std::string_view id) const { return Find(id).index; }
  const std::vector<GameElementData>& GetRestrictions(std::string_view id) const { return Find(id).restrictions; }
};

struct RankUpSignal : engine::Signal<int /*the new rank's index*/> {};
struct TopScoreSignal : engine::Signal<int> {};
struct SocialProgressUpdatedSignal : engine::Signal<> {};  // another device has played on

class ProgressStateModel : public StateModel<ProgressStateData> {
 public:
  int GetMaxLevel() const { return _data.maxLevel; }
  int GetRank() const { return _data.rankIndex; }
  int GetXp() const { return _data.xp; }
  int GetTopScore() const { return _data.topScore; }

  // All changes are saved at once. These only go up: false when there is nothing better to keep.
  bool ReportLevel(int level);
  bool ReportScore(int score, bool notifyOnTopScore);
  bool UpdateRank();
  bool IncreaseXp(int deltaXp);  // and the rank with it

  bool ResetMaxLevel() { return Store(_data.maxLevel, 0); }
  bool ResetRank();
  bool ResetXp() { return Store(_data.xp, 0); }  // the rank stays
  bool ResetTopScore() { return Store(_data.topScore, 0); }

  // Counters, by their key.
  std::optional<GameElementData> GetProgress(std::string_view key) const;
  int GetProgressValue(std::string_view key) const;
  bool IncreaseProgress(const GameElementData& progress);
  bool IncreaseProgress(std::string key, int value) {
    return IncreaseProgress(GameElementData::CreateState(std::move(key), value));
  }
  bool SetProgress(const GameElementData& data);
  bool SetProgress(std::string_view key, int value, GameElementType type);  // one that is there keeps its type
  bool ResetProgress(std::string_view key, int value);                      // false when there is none

  bool VerifyRestriction(const GameElementData& restriction) const;

 protected:
  void PerformAfterSync() override { progressUpdated_->Dispatch(); }

 private:
  GameElementData* FindCounter(std::string_view key);
  std::optional<int> ValueOf(std::string_view key) const;

  Inject<RankConfigModel> rankConfigModel_;
  Inject<RankUpSignal> rankUp_;
  Inject<TopScoreSignal> topScore_;
  Inject<FirstWinInLevelSignal> firstWin_;
  Inject<SocialProgressUpdatedSignal> progressUpdated_;
};

enum class MatchStatus { Lost, Pause, Playing, Ready, Won };
ENUM_NAMES(MatchStatus, Lost, Pause, Playing, Ready, Won)

struct LevelStateData {
  static constexpr std::string_view GetTableName() { return "level_state"; }
  const std::string& GetId() const { return id; }

  std::string id;
  int score = 0, xpGained = 0;
  MatchStatus status = MatchStatus::Lost;
  std::vector<ItemData> itemsInUse;
  std::vector<GameElementData> progress, currenciesEarned, properties;
  FIELDS(LevelStateData, id, score, xpGained, status, itemsInUse, progress, currenciesEarned, properties)
};

class LevelStateModel : public SharedStateModel<LevelStateData> {
 public:
  LevelStateData GetLevel(std::string_view levelConfigId) const;  // a blank one when it was never played
  bool SetLevel(const LevelStateData& level) { return Save(level); }
  template <class Key>
  GameElementData GetLevelProgress(std::string_view levelConfigId, Key key) const {
    const auto progress = GetLevel(levelConfigId).progress;
    const auto found = std::ranges::find(progress, engine::NameOf(key), &GameElementData::key);
    return found == progress.end() ? GameElementData::CreateState(engine::NameOf(key), 0) : *found;
  }
};

// How the ranks of a player and of the team changed.
struct RankChange {
  int playerRank = 0, previousPlayerRank = 0, teamRank = 0, previousTeamRank = 0;
  bool IsPlayerRankChanged() const { return playerRank != previousPlayerRank; }
  bool IsTeamRankChanged() const { return teamRank != previousTeamRank; }
  FIELDS(RankChange, teamRank, previousTeamRank, playerRank, previousPlayerRank)
};
struct RankChangedSignal : engine::Signal<const RankChange&> {};

struct RestrictionsNotMetSignal : engine::Signal<const std::vector<GameElementData>&> {};

// Whether the player has and has reached what is asked for. What is missing is told by one signal.
class RestrictionVerifier {
 public:
  bool VerifyRestrictions(const std::vector<GameElementData>& restrictions) const;

 private:
  bool IsMet(const GameElementData& restriction) const;

  Inject<CurrencyStateModel> currencyStateModel_;
  Inject<InventoryStateModel> inventoryStateModel_;
  Inject<ProgressStateModel> progressStateModel_;
  Inject<RestrictionsNotMetSignal> restrictionsNotMet_;
};

void BindProgress(Context& main);

}  // namespace framework
