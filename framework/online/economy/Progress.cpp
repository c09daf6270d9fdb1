#include "framework/online/economy/Progress.h"

#include "framework/data/Sorted.h"

namespace framework {

// ---------------------------------------------------------------- ranks

std::optional<RankConfigData> RankConfigModel::GetRank(std::string_view id) const {
  const RankConfigData* rank = FindById(_configs, id);
  return rank ? std::optional(*rank) : std::nullopt;
}

std::optional<RankConfigData> RankConfigModel::GetRankForXp(int xp) const {
  auto reached = SortedBy(&RankConfigData::xp, _configs);
  std::erase_if(reached, [&](const RankConfigData& rank) { return rank.xp >= xp; });
  return reached.empty() ? std::nullopt : std::optional(reached.back());
}

std::vector<RankConfigData> RankConfigModel::GetRanks() const {
  return SortedBy(&RankConfigData::index, _configs);
}

// ---------------------------------------------------------------- the player's record

bool ProgressStateModel::ReportLevel(int level) {
  if (_data.maxLevel >= level) return false;
  _data.maxLevel = level;
  (*firstWin_)(level);
  return Save();
}

bool ProgressStateModel::ReportScore(int score, bool notifyOnTopScore) {
  if (_data.topScore >= score) return false;
  Store(_data.topScore, score);
  if (notifyOnTopScore) (*topScore_)(score);
  return true;
}

bool ProgressStateModel::UpdateRank() {
  const auto rank = rankConfigModel_->GetRankForXp(_data.xp);
  if (!rank || _data.rankIndex >= rank->index) return false;
  _data.rankIndex = rank->index;
  (*rankUp_)(rank->index);
  return Save();
}

bool ProgressStateModel::IncreaseXp(int deltaXp) {
  _data.xp = Plus(_data.xp, deltaXp);
  UpdateRank();
  return Save();
}

bool ProgressStateModel::ResetRank() {
  if (const auto lowest = rankConfigModel_->GetRankForXp(0)) _data.rankIndex = lowest->index;
  return Save();
}

GameElementData* ProgressStateModel::FindCounter(std::string_view key) {
  const auto found = std::ranges::find(_data.progress, key, &GameElementData::key);
  return found == _data.progress.end() ? nullptr : &*found;
}

std::optional<GameElementData> ProgressStateModel::GetProgress(std::string_view key) const {
  const int index = GetIndex(_data.progress, key);
  return index < 0 ? std::nullopt : std::optional(_data.progress[static_cast<std::size_t>(index)]);
}

int ProgressStateModel::GetProgressValue(std::string_view key) const {
  return GetProgress(key).value_or(GameElementData()).value;
}

bool ProgressStateModel::IncreaseProgress(const GameElementData& progress) {
  Increase(_data.progress, progress);
  return Save();
}

bool ProgressStateModel::SetProgress(const GameElementData& data) {
  if (GameElementData* counter = FindCounter(data.key)) return Store(*counter, data);
  _data.progress.push_back(data);
  return Save();
}

bool ProgressStateModel::SetProgress(std::string_view key, int value, GameElementType type) {
  const GameElementData* counter = FindCounter(key);
  return SetProgress({counter ? counter->type : type, std::string(key), value});
}

bool ProgressStateModel::ResetProgress(std::string_view key, int value) {
  return FindCounter(key) && SetProgress(GameElementData::CreateState(std::string(key), value));
}

std::optional<int> ProgressStateModel::ValueOf(std::string_view key) const {
  constexpr std::pair<ProgressType, int ProgressStateData::*> numbers[] = {
      {ProgressType::maxLevel, &ProgressStateData::maxLevel},
      {ProgressType::rank, &ProgressStateData::rankIndex},
      {ProgressType::xp, &ProgressStateData::xp},
      {ProgressType::topScore, &ProgressStateData::topScore}};
  for (const auto& [type, number] : numbers)
    if (engine::NameOf(type) == key) return _data.*number;
  const auto counter = GetProgress(key);
  return counter ? std::optional(counter->value) : std::nullopt;
}

bool ProgressStateModel::VerifyRestriction(const GameElementData& restriction) const {
  if (restriction.type != GameElementType::State) return false;
  const auto value = ValueOf(restriction.key);
  return value && *value >= restriction.value;
}

LevelStateData LevelStateModel::GetLevel(std::string_view levelConfigId) const {
  return GetSharedStateItem(levelConfigId).value_or(LevelStateData{.id = std::string(levelConfigId)});
}

// ---------------------------------------------------------------- restrictions

bool RestrictionVerifier::IsMet(const GameElementData& restriction) const {
  switch (restriction.type) {
    case GameElementType::Currency:
      return currencyStateModel_->VerifyRestriction(restriction);
    case GameElementType::Item:
      return inventoryStateModel_->VerifyRestriction(restriction);
    case GameElementType::State:
      return progressStateModel_->VerifyRestriction(restriction);
  }
  return true;  // of a kind that only newer versions know
}

bool RestrictionVerifier::VerifyRestrictions(const std::vector<GameElementData>& restrictions) const {
  auto unmet = restrictions;
  std::erase_if(unmet, [this](const GameElementData& restriction) { return IsMet(restriction); });
  if (!unmet.empty()) (*restrictionsNotMet_)(unmet);
  return unmet.empty();
}

void BindProgress(Context& main) {
  main.BindShared<RankUpSignal, TopScoreSignal, SocialProgressUpdatedSignal, RankChangedSignal,
                  RestrictionsNotMetSignal>();
  main.BindShared<RankConfigModel, ProgressStateModel, LevelStateModel, RestrictionVerifier>();
}

}  // namespace framework
