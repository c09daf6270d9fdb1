// Gifts that come again: calendars, streaks, sequences and draws by weight. A row of "reward_config" says when and to
// whom, its rows of "reward_item_config" say what; the player's claims tell which comes next.
//
//   rewards->CollectReward("gifts");  // the next one, if it is due: it is in the player's records already
#pragma once

#include <set>

#include "framework/online/economy/Goods.h"
#include "framework/sync/ServerTime.h"

namespace engine {
class Random;
}

namespace framework {

enum class RewardType {
  Advent,          // missed ones are skipped
  Consecutive,     // begins anew after a missed day
  NonConsecutive,  // waits for the player
  Random,
  MysteryBox
};
ENUM_NAMES(RewardType, Advent, Consecutive, NonConsecutive, Random, MysteryBox)
enum class DelayType { Hours, Days, Minutes, None };
ENUM_NAMES(DelayType, Hours, Days, Minutes, None)

struct RewardItemConfigData {
  static constexpr std::string_view GetTableName() { return "reward_item_config"; }
  const std::string& GetId() const { return id; }

  std::string id;
  float weight = 0;            // in draws
  float rangeMultiplayer = 1;  // more than 1: times a number up to this
  std::vector<GameElementData> rewards, restrictions;
  bool allowSocialFactor = false, allowRVFactor = false;
  std::string rewardConfigId;
  int index = 0;  // its place in the sequence, and which delay comes before it
  FIELDS(RewardItemConfigData, id, weight, rangeMultiplayer, rewards, restrictions, allowSocialFactor, allowRVFactor,
         rewardConfigId, index)
};

struct RewardConfigData {
  static constexpr std::string_view GetTableName() { return "reward_config"; }
  const std::string& GetId() const { return id; }
  engine::Ticks DelayBefore(const RewardItemConfigData& item) const;

  std::string id;
  RewardType rewardType = RewardType::Advent;
  DelayType delayType = DelayType::Hours;
  std::vector<int> delays;
  float socialFactor = 0, rvFactor = 0;  // for friends, and for a watched video
  bool doubleFactor = false;             // both at once
  bool permanentSocialFactor = false;
  std::vector<GameElementData> restrictions;
  FIELDS(RewardConfigData, id, rewardType, delayType, delays, socialFactor, rvFactor, doubleFactor,
         permanentSocialFactor, restrictions)
};

class RewardConfigModel : public ConfigModel<RewardConfigData> {
 public:
  std::optional<RewardConfigData> GetById(std::string_view id) const;
  RewardType GetRewardType(std::string_view id) const { return Find(id).rewardType; }
  const std::vector<GameElementData>& GetRestrictions(std::string_view id) const { return Find(id).restrictions; }
  const std::vector<int>& GetDelays(std::string_view id) const { return Find(id).delays; }
  DelayType GetDelayType(std::string_view id) const { return Find(id).delayType; }
};

class RewardItemConfigModel : public ConfigModel<RewardItemConfigData> {
 public:
  std::optional<RewardItemConfigData> GetItemById(std::string_view rewardItemConfigId) const;
  std::vector<GameElementData> GetRewardsForItem(std::string_view rewardItemConfigId) const {
    return Find(rewardItemConfigId).rewards;
  }
  std::vector<RewardItemConfigData> GetRewards(std::string_view rewardConfigId) const;  // by their index
  int GetRewardsLength(std::string_view rewardConfigId) const {
    return static_cast<int>(GetRewards(rewardConfigId).size());
  }
};

struct RewardItemData {
  std::string rewardItemConfigId, rewardConfigId, rewardDate;
  FIELDS(RewardItemData, rewardItemConfigId, rewardConfigId, rewardDate)
};

struct RewardStateData {
  static constexpr std::string_view GetStateName() { return "rewardState"; }
  std::vector<RewardItemData> rewards;  // as they were claimed
  FIELDS(RewardStateData, rewards)
};

// Which rewards of the present round were claimed, and what follows from it. Items that are gone from the tables do not
// count.
class RewardStateModel : public StateModel<RewardStateData> {
 public:
  RewardStateData GetData() const { return _data; }
  std::vector<RewardItemData> GetRewardHistory(std::string_view rewardConfigId) const;
  std::vector<RewardItemConfigData> GetRewardItemHistory(std::string_view rewardConfigId) const;
  std::vector<int> GetRewardIndexHistory(std::string_view rewardConfigId) const;
  int GetLastRewardIndex(std::string_view rewardConfigId) const;
  std::optional<RewardItemConfigData> GetLastReward(std::string_view rewardConfigId) const;
  std::string GetLastRewardedDate(std::string_view rewardConfigId) const;  // long ago if there was none

  int RewardSkip(std::string_view rewardConfigId) const;  // steps from the last reward to the next
  std::optional<RewardItemConfigData> NextReward(std::string_view rewardConfigId) const;

  bool ClaimReward(std::string_view rewardConfigId, std::string_view rewardItemConfigId);
  void ResetRewards(std::string_view rewardConfigId);  // saved with the next claim

 private:
  Inject<RewardConfigModel> rewardConfigModel_;
  Inject<RewardItemConfigModel> rewardItemConfigModel_;
  Inject<ServerTime> serverTime_;
};

struct RewardData {  // what a draw gave, if anything
  std::vector<GameElementData> rewards;
  std::string rewardItemId;
};

class RewardService : public Tagged {
 public:
  using Elements = std::vector<GameElementData>;

  bool EligbleForReward(std::string_view rewardConfigId) const;
  bool VerifyDelayPassed(std::string_view rewardConfigId) const;
  bool VerifyRestrictions(std::string_view rewardConfigId) const;
  bool TimeForConsecutiveRewardPassed(std::string_view rewardConfigId) const;

  // These give something to the player and answer what it was.
  Elements CollectReward(std::string_view rewardConfigId);
  Elements CollectRandomReward(std::string_view rewardConfigId);
  Elements CollectImmediateRandomReward(std::string_view rewardConfigId);  // whether it is due or not
  RewardData CollectRandomReward(std::string_view rewardConfigId, int subsetSize);
  RewardData CollectRandomReward(std::string_view rewardConfigId, const std::vector<std::string>& subset,
                                 bool checkIfEligible);
  Elements ClaimItemConfigId(std::string_view rewardItemConfigId);

  static float WeightNormalizingFactor(const std::vector<RewardItemConfigData>& rewards);
  std::vector<RewardItemConfigData> RewardsList(std::string_view rewardConfigId) const {
    return rewardItemConfigModel_->GetRewards(rewardConfigId);
  }
  std::vector<std::string> AllIds(std::string_view rewardConfigId) const;  // of its items
  void ResetState(std::string_view rewardConfigId) { rewardStateModel_->ResetRewards(rewardConfigId); }
  void UpdateConsecutiveStatus(std::string_view rewardConfigId);
  void ActivateSocialFactor(std::string_view rewardConfigId) { socialFactor_ = true; }            // until the game ends
  void ActivateRVFactor(std::string_view rewardConfigId) { rvFactors_.emplace(rewardConfigId); }  // for the next claim

 private:
  const RewardItemConfigData* Draw(const std::vector<RewardItemConfigData>& candidates) const;
  int Multiplied(int value, const RewardItemConfigData& item, const RewardConfigData& config) const;

  Inject<IGameDB> gameDB_;
  Inject<RewardStateModel> rewardStateModel_;
  Inject<RewardConfigModel> rewardConfigModel_;
  Inject<RewardItemConfigModel> rewardItemConfigModel_;
  Inject<ServerTime> serverTime_;
  Inject<CollectGameElementsSignal> collectGameElementsSignal_;
  Inject<RestrictionVerifier> restrictionVerifier_;
  Inject<engine::Random> random_;
  std::set<std::string, std::less<>> rvFactors_;
  bool socialFactor_ = false;
};

// Keeps the time right for whoever shows when the next gift comes.
class RewardButtonView : public MainView {
 protected:
  void OnPause(bool paused) override;

 private:
  Inject<ServerTime> serverTime;
};

void BindRewards(Context& main);

}  // namespace framework
