#include "framework/online/live/Matches.h"

#include "framework/data/Parse.h"

namespace framework {
namespace {

bool Runs(MatchStatus status) {
  return status == MatchStatus::Playing || status == MatchStatus::Pause;
}

template <class Players>
auto FindByProfile(Players& players, std::string_view profileId) {
  return std::ranges::find(players, profileId, [](const PlayerMatchData& player) -> const std::string& {
    return player.playerProfile.playerId;
  });
}

}  // namespace

// ---------------------------------------------------------------- from the start to the end

void MatchStateModel::StartMatchInLevelWithSeed(std::int32_t seed, const std::string& levelConfigId) {
  if (seed == anySeed) seed = static_cast<std::int32_t>(random_->FreshSeed() >> 1);
  const auto isRead = [this] { return _gameDB->CanSave(MatchStateData::GetStateName()); };
  if (!isRead()) Load();
  if (!isRead())
    return engine::Error(
        "Cannot Start Match - Match data is empty, this means serialisation failed. Check the data in the DB");
  if (MatchStatus() == MatchStatus::Playing)
    engine::Error(
        "MatchStateModel: Starting a match when the current match status is {0}, StartMatch was called multiple times "
        "without calling EndMatch",
        engine::NameOf(MatchStatus()));
  _data.playersMatchData = {{.playerProfile = socialStateModel_->GetState(),
                             .itemsInUse = inventoryStateModel_->GetItemsInUse(),
                             .matchStatus = MatchStatus::Playing}};
  _data.levelMatchData = LevelMatchData{.levelConfigId = levelConfigId == noLevel ? "" : levelConfigId};
  SetMatchSeed(seed);
  (*matchStartSignal_)(GetState());
}

// Who hears of something on the way may begin the next match: what is left to do is about this one.
void MatchStateModel::EndMatch(framework::MatchStatus matchStatus) {
  if (!Runs(MatchStatus()) || Runs(matchStatus))
    return engine::Error(
        "Tried to end a match when status isnt Playing or Paused, make sure a match has been started.");
  Player().matchStatus = matchStatus;
  const PlayerMatchData player = Player();
  const std::string level = GetLevel();
  Report(player, level);
  Keep(player, level);
  (*matchEndSignal_)();
  if (SyncDataOnMatchEnd) syncService_->SyncData();
}

void MatchStateModel::Report(const PlayerMatchData& player, const std::string& level) {
  const int number = ParseNumber<int>(level).value_or(0);
  const bool won = player.matchStatus == MatchStatus::Won;
  analyticsService_->LevelReport(level, won, levelStateModel_->GetLevel(level).score == 0,
                                 won && progressStateModel_->GetMaxLevel() < number, player.score);
}

void MatchStateModel::Keep(const PlayerMatchData& player, const std::string& level) {
  const auto together = _gameDB->SaveTogether();
  Save();
  KeepProgress(player, level);
  KeepBest(player, level);
}

void MatchStateModel::KeepProgress(const PlayerMatchData& player, const std::string& level) {
  if (const auto number = ParseNumber<int>(level); number && player.matchStatus == MatchStatus::Won)
    progressStateModel_->ReportLevel(*number);
  progressStateModel_->ReportScore(player.score, true);
  progressStateModel_->IncreaseXp(player.xpGained);
  for (const GameElementData& counter : player.progress) progressStateModel_->IncreaseProgress(counter);
}

void MatchStateModel::KeepBest(const PlayerMatchData& player, const std::string& level) {
  if (level.empty()) return;
  const LevelStateData best = levelStateModel_->GetLevel(level);
  const auto rank = [this](const auto& match) {
    return std::pair(ValueOf(match.progress, leadingProgressType_), match.score);
  };
  if (rank(player) < rank(best)) return;
  levelStateModel_->SetLevel({.id = level,
                              .score = player.score,
                              .xpGained = player.xpGained,
                              .status = player.matchStatus,
                              .itemsInUse = player.itemsInUse,
                              .progress = player.progress,
                              .currenciesEarned = player.currenciesEarned,
                              .properties = player.properties});
}

// A match that runs is nowhere else: what another device has saved may not take its place.
void MatchStateModel::OnSync() {
  if (!Runs(MatchStatus())) StateModel::OnSync();
}

// ---------------------------------------------------------------- who plays, and how well

PlayerMatchData& MatchStateModel::Player() {
  auto& players = _data.playersMatchData;
  const auto local = std::ranges::find(players, PlayerType::Local, &PlayerMatchData::playerType);
  return local == players.end() ? players.emplace_back() : *local;
}

std::optional<PlayerMatchData> MatchStateModel::GetPlayer(std::string_view profileId) const {
  const auto found = FindByProfile(_data.playersMatchData, profileId);
  return found == _data.playersMatchData.end() ? std::nullopt : std::optional(*found);
}

bool MatchStateModel::SetPlayer(const PlayerMatchData& player) {
  const auto found = FindByProfile(_data.playersMatchData, player.playerProfile.playerId);
  if (found == _data.playersMatchData.end()) return false;
  *found = player;
  return true;
}

bool MatchStateModel::SetScore(int score) {
  if (const int before = Player().score; before != score) (*matchScoreUpdateSignal_)(before);
  Player().score = score;
  return true;
}

int MatchStateModel::GetScore(std::string_view profileId) {
  return profileId.empty() ? Player().score : GetPlayer(profileId).value_or(PlayerMatchData()).score;
}

bool MatchStateModel::Earn(const GameElementData& currency) {
  currencyStateModel_->IncreaseCurrency(currency);
  Increase(Player().currenciesEarned, currency);
  return true;
}

int MatchStateModel::ValueOf(const std::vector<GameElementData>& counters, std::string_view key) {
  const int index = GetIndex(counters, key);
  return index < 0 ? 0 : counters[static_cast<std::size_t>(index)].value;
}

bool MatchStateModel::Count(const GameElementData& counter, bool setOnlyIfHigher) {
  auto& counters = Player().progress;
  const auto known = std::ranges::find(counters, counter.key, &GameElementData::key);
  if (known == counters.end()) return counters.push_back(counter), true;
  if (setOnlyIfHigher && counter.value < known->value) return false;
  *known = counter;
  return true;
}

bool MatchStateModel::SetMatchSeed(std::int32_t seed) {
  if (!_data.levelMatchData) _data.levelMatchData.emplace();
  _data.levelMatchData->seed = seed;
  chances_ = engine::Random(static_cast<std::uint32_t>(seed));
  return true;
}

}  // namespace framework
