// A match: one play of a level, from its start to its end. It runs in memory; when it ends the player's progress and
// the best match of the level are saved with it.
//
//   matches->StartMatchInLevel(7);
//   matches->IncreaseScore(100);
//   matches->IncreaseCurrencyEarned(CurrenciesType::soft, 5);  // hers at once, however the match ends
//   matches->EndMatch(MatchStatus::Won);
#pragma once

#include "engine/device/Random.h"
#include "framework/kernel/KernelServices.h"
#include "framework/online/economy/Progress.h"
#include "framework/online/people/Identity.h"
#include "framework/online/publishing/Reports.h"

namespace framework {

enum class PlayerType { Local, Remote };
ENUM_NAMES(PlayerType, Local, Remote)

struct PlayerMatchData {
  SocialStateData playerProfile;
  PlayerType playerType = PlayerType::Local;
  std::vector<GameElementData> currenciesEarned;
  int xpGained = 0, score = 0;
  std::vector<GameElementData> progress;  // counters
  std::vector<ItemData> itemsInUse;
  MatchStatus matchStatus = MatchStatus::Lost;
  std::vector<GameElementData> properties;
  int index = 0;  // among the players
  std::vector<engine::Json> actions;
  FIELDS(PlayerMatchData, playerProfile, playerType, currenciesEarned, xpGained, score, progress, itemsInUse,
         matchStatus, properties, index, actions)
};

struct LevelMatchData {
  std::string levelConfigId;  // empty when the match is in none
  std::int32_t seed = 0;
  FIELDS(LevelMatchData, levelConfigId, seed)
};

struct MatchStateData {
  static constexpr std::string_view GetStateName() { return "matchState"; }
  std::vector<PlayerMatchData> playersMatchData;
  std::optional<LevelMatchData> levelMatchData;  // of the last match
  FIELDS(MatchStateData, playersMatchData, levelMatchData)
};

struct MatchStartSignal : engine::Signal<const MatchStateData&> {};
struct MatchEndSignal : engine::Signal<> {};  // all of it is saved
struct MatchRestoreSignal : engine::Signal<const MatchStateData&> {};
struct MatchScoreUpdatedSignal : engine::Signal<int /*the score before*/> {};
struct RequestMatchStartSignal : engine::Signal<> {};

class MatchStateModel : public StateModel<MatchStateData> {
 public:
  bool SyncDataOnMatchEnd = true;

  // Which match a level keeps: that with more of this counter, then that with the higher score.
  template <class ProgressType>
  void SetLeadingProgressType(ProgressType type) {
    leadingProgressType_ = engine::NameOf(type);
  }

  void StartMatch() { StartMatchWithSeed(anySeed); }
  void StartMatchInLevel(int levelConfigId) { StartMatchInLevel(std::to_string(levelConfigId)); }
  void StartMatchInLevel(const std::string& levelConfigId) { StartMatchInLevelWithSeed(anySeed, levelConfigId); }
  void StartMatchWithSeed(std::int32_t seed) { StartMatchInLevelWithSeed(seed, noLevel); }
  void StartMatchInLevelWithSeed(std::int32_t seed, const std::string& levelConfigId);
  void EndMatch(MatchStatus matchStatus);  // once: further calls change nothing

  PlayerMatchData& Player();  // at this device
  framework::MatchStatus MatchStatus() { return Player().matchStatus; }
  std::optional<PlayerMatchData> GetPlayer(std::string_view profileId) const;
  std::vector<PlayerMatchData> GetPlayers() const { return _data.playersMatchData; }
  bool SetPlayer(const PlayerMatchData& player);  // in place of the one with the same profile
  std::string GetLevel() const { return GetLevelData().value_or(LevelMatchData()).levelConfigId; }
  std::optional<LevelMatchData> GetLevelData() const { return _data.levelMatchData; }

  bool IncreaseScore(int score) { return SetScore(Plus(Player().score, score)); }
  bool SetScore(int score);
  int GetScore(std::string_view profileId = {});
  bool IncreaseXp(int deltaXp) { return Player().xpGained = Plus(Player().xpGained, deltaXp), true; }
  template <class Currency>
  bool IncreaseCurrencyEarned(Currency key, int value) {
    return Earn(GameElementData::CreateCurrency(key, value));
  }

  // Counters of this match.
  template <class Key>
  GameElementData GetProgress(Key key) {
    return GameElementData::CreateState(engine::NameOf(key), ValueOf(Player().progress, engine::NameOf(key)));
  }
  template <class Key>
  bool IncreaseProgress(Key key, int value) {
    return SetProgress(key, Plus(GetProgress(key).value, value), false);
  }
  template <class Key>
  bool SetProgress(Key key, int value, bool setOnlyIfHigher) {
    return Count(GameElementData::CreateState(engine::NameOf(key), value), setOnlyIfHigher);
  }

  // Chance that comes out alike on every device with the same seed.
  std::int32_t MatchSeed() const { return GetLevelData().value_or(LevelMatchData()).seed; }
  bool SetMatchSeed(std::int32_t seed);
  float GetRandValue() { return static_cast<float>(chances_.Integer(0, 1 << 24)) / (1 << 24); }  // below 1
  int GetRandValue(int min, int max) { return chances_.Integer(min, max); }                      // below max
  float GetRandValue(float min, float max) { return GetRandValue() * (max - min) + min; }

 protected:
  void OnSync() override;

 private:
  static constexpr std::int32_t anySeed = -1;
  static constexpr const char* noLevel = "-1";
  static int ValueOf(const std::vector<GameElementData>& counters, std::string_view key);
  bool Earn(const GameElementData& currency);
  bool Count(const GameElementData& counter, bool setOnlyIfHigher);
  void Report(const PlayerMatchData& player, const std::string& level);
  void Keep(const PlayerMatchData& player, const std::string& level);
  void KeepProgress(const PlayerMatchData& player, const std::string& level);
  void KeepBest(const PlayerMatchData& player, const std::string& level);

  Inject<MatchStartSignal> matchStartSignal_;
  Inject<MatchEndSignal> matchEndSignal_;
  Inject<MatchScoreUpdatedSignal> matchScoreUpdateSignal_;
  Inject<ProgressStateModel> progressStateModel_;
  Inject<CurrencyStateModel> currencyStateModel_;
  Inject<InventoryStateModel> inventoryStateModel_;
  Inject<SocialStateModel> socialStateModel_;
  Inject<LevelStateModel> levelStateModel_;
  Inject<FenroAnalyticsProvider> analyticsService_;
  Inject<ISyncService> syncService_;
  Inject<engine::Random> random_;
  engine::Random chances_{0};
  std::string leadingProgressType_;
};

}  // namespace framework
