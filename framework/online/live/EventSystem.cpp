/*
 * Picks the one event that counts from the configured dates and carries the player through it:
 * registration, best score, leaderboard and prizes. Availability is worked out anew at each
 * question, and the id kept in next_ lets the first question after an end set off the signal.
 * Server calls hand back a task at once and settle it from the reply. For prizes, an ended and
 * unconcluded row is needed; the final rank is fetched, then the event is concluded and the goods
 * are announced.
 */
#include "framework/online/live/EventSystem.h"

#include "framework/util/Collections.h"

namespace framework {

using engine::DateTime;

// ---------------------------------------------------------------- which event runs

std::optional<EventConfigData> EventSystemService::NextEvent() const {
  auto events = eventConfigModel_->GetAllConfigs();
  // One reading of the clock serves the whole list. An event that ends at this very moment still
  // counts, in step with HasEnded.
  std::erase_if(events, [now = Now()](const EventConfigData& event) { return event.endTime < now; });
  // The earliest start wins, even if it is still to come. With A from 1 to 10 and B from 5 to 20,
  // time 7 gives A and time 11 gives B.
  const auto first = std::ranges::min_element(events, {}, &EventConfigData::startTime);
  return first == events.end() ? std::nullopt : std::optional(*first);
}

bool EventSystemService::HasEnded(std::string_view eventID) const {
  return eventConfigModel_->EventExists(eventID) && eventConfigModel_->GetEventEndDate(eventID) < Now();
}

std::vector<EventConfigData> EventSystemService::GetAvailableEvents() {
  const auto next = NextEvent();
  // The new id is stored before the signal goes out, so a listener that asks again does not set it
  // off twice.
  const std::string before = std::exchange(next_, next ? next->id : "");
  if (HasEnded(before)) {
    Log("Event ended : {}", before);
    (*eventEndedSignal_)(before);
  }
  return next && next->startTime < Now() ? std::vector{*next} : std::vector<EventConfigData>();
}

std::vector<EventStateData> EventSystemService::GetCurrentEvents() {
  const auto available = GetAvailableEvents();
  auto rows = eventStateModel_->GetUnConcludedEvents();
  std::erase_if(rows, [&](const EventStateData& row) { return !FindById(available, row.id); });
  return rows;
}

EventDispatch EventSystemService::CheckEventState() {
  if (!networkCheck_->HasInternetConnection()) return EventDispatch::noInternet;
  // Asked before the available ones, since an event in which the player takes part is available,
  // too.
  if (HaveCurrentEvents()) return EventDispatch::showCurrent;
  return HaveAvailableEvents() ? EventDispatch::showAvailable : EventDispatch::noEvents;
}

engine::Ticks EventSystemService::TimeUntilEventEnds(std::string_view eventId) const {
  return eventConfigModel_->GetEventEndDate(eventId) - Now();
}

std::string EventSystemService::TimeUntilEventEndsFormatted(std::string_view eventId,
                                                            const std::string& dailyTimeFormat,
                                                            const std::string& intraDayTimeFormat) const {
  const engine::Ticks left = TimeUntilEventEnds(eventId);
  if (left < engine::Ticks(0)) return "";
  // Whole seconds, rounded down. Hours do not wrap at 24: 90061 seconds give 25 hours, hence 1
  // day; 5000 give 1, 23 and 20.
  const std::chrono::hh_mm_ss time(std::chrono::floor<std::chrono::seconds>(left));
  const auto hours = time.hours().count();
  if (hours >= 24) return fmt::format(fmt::runtime(dailyTimeFormat), hours / 24);
  return fmt::format(fmt::runtime(intraDayTimeFormat), hours, time.minutes().count(), time.seconds().count());
}

void EventSystemService::LoadAvailableEventBannersToCache() {
  Log("Loading available event banners to cache...");
  for (const EventConfigData& event : GetAvailableEvents())
    for (const AssetData& asset : event.assets)
      if (asset.assetType == AssetType::ServerImage) remoteImageService_->LoadRemoteImage(asset);
}

// ---------------------------------------------------------------- taking part

EventSystemService::Row EventSystemService::RegisterToEvent() {
  const auto available = GetAvailableEvents();
  return available.empty() ? Row::Rejected("No event runs") : RegisterToEvent(available.front().id);
}

EventSystemService::Row EventSystemService::RegisterToEvent(const std::string& eventID) {
  // The copy in the callback and the one returned stand for the same task. The callback copies the
  // id as well, as the caller's string may be gone when the reply comes.
  const Row row;
  connectionHandler_
      ->SendRequest(RequestType::EventSystemRegistration,
                    {{"event", eventID}, {"playerName", socialStateModel_->GetPlayerName()}})
      .Then(this, [=, this](const ServerReply& reply) { HandleRegisterToEventResponse(eventID, reply, row); });
  return row;
}

void EventSystemService::HandleRegisterToEventResponse(const std::string& eventID, const ServerReply& reply,
                                                       const Row& row) {
  Log("HandleRegisterToEventResponse (result={})", engine::NameOf(reply.result));
  if (!reply.IsOk()) {
    modelSyncService_->HandleErrorResponse(reply);
    return row.Reject(reply.text);
  }
  const auto mine = engine::FromText<EventStateData>(reply.text);
  // The reply has to parse, name the event asked for and be stored; the row handed out is then
  // read back from the model, not taken from the reply.
  if (mine && mine->id == eventID && Store(*mine)) return row.Resolve(*eventStateModel_->GetEvent(eventID));
  LogError("HandleRegisterToEventResponse : Could not load new registered event");
  row.Reject("Could not load event");
}

bool EventSystemService::Store(const EventStateData& row) {
  const std::string table(EventStateData::GetTableName());
  // Saved first, then signalled, so that whoever syncs the table finds the row. Reading it back
  // tells whether the model has it.
  if (!gameDB_->SaveSharedState(table, row.id, engine::ToText(row))) return false;
  (*syncSharedStateSignal_)({table});
  return eventStateModel_->GetEvent(row.id).has_value();
}

void EventSystemService::UpdateEventScore(const std::string& eventID, int score) {
  auto row = eventStateModel_->GetEvent(eventID);
  // With 120 stored, a score of 100 or 120 changes nothing and 130 is saved. Without a row for the
  // event nothing is kept.
  if (!row || row->score >= score) return;
  row->score = score;
  if (eventStateModel_->SaveEvent(*row)) Log("Updated Event:{} score:{}", eventID, score);
}

std::string EventSystemService::GetRandomLevelForEvent(std::string_view eventID) const {
  const auto& levels = eventConfigModel_->GetLevels(eventID);
  return levels.empty() ? "" : GetRandomItem(levels, *random_);
}

// ---------------------------------------------------------------- who leads

EventSystemService::Leaderboard EventSystemService::GetTopLeaderboard(const std::string& eventID) {
  const Leaderboard top;
  const std::string bucket = std::to_string(eventStateModel_->GetPlayerBucket(eventID));
  const auto onReply = [this, top](const ServerReply& reply) {
    Log("HandleGetTopLeaderboardResponse (result={})", engine::NameOf(reply.result));
    // A failure gives an empty board with rank -1, where GetRankAndNeighbours rejects.
    if (!reply.IsOk()) return top.Resolve(EventLeaderboardData());
    EventLeaderboardData data{.leaderboardData =
                                  engine::FromJson<std::vector<LeaderboardPlayerData>>(reply.Body()["topLeaderboard"])};
    const auto me = std::ranges::find(data.leaderboardData, playerInfoService_->NumericalPlayerId(),
                                      &LeaderboardPlayerData::playerId);
    // A player outside the top list keeps the rank of -1.
    if (me != data.leaderboardData.end()) data.rank = me->rank;
    top.Resolve(std::move(data));
  };
  connectionHandler_->SendRequest(RequestType::GetTopLeaderboardRequest, {{"event", eventID}, {"bucket", bucket}})
      .Then(this, onReply);
  return top;
}

EventSystemService::Leaderboard EventSystemService::GetRankAndNeighbours(const std::string& eventID) {
  const Leaderboard around;
  const auto onReply = [this, around](const ServerReply& reply) {
    Log("HandleGetRankAndNeighboursResponse (result={})", engine::NameOf(reply.result));
    const Json body = reply.Body();
    // An OK reply without a whole-number rank is rejected as well, but does not go to the error
    // handling.
    if (reply.IsOk() && body["rank"].IsInteger())
      return around.Resolve(
          EventLeaderboardData{static_cast<int>(body["rank"].AsInteger()),
                               engine::FromJson<std::vector<LeaderboardPlayerData>>(body["neighborsLeaderboard"])});
    if (!reply.IsOk()) modelSyncService_->HandleErrorResponse(reply);
    around.Reject(reply.text);
  };
  connectionHandler_
      ->SendRequest(RequestType::GetRankAndNeighboursRequest,
                    {{"event", eventID},
                     {"bucket", std::to_string(eventStateModel_->GetPlayerBucket(eventID))},
                     {"score", std::to_string(eventStateModel_->GetEventScore(eventID))}})
      .Then(this, onReply);
  return around;
}

// ---------------------------------------------------------------- what was won

std::vector<EventStateData> EventSystemService::GetEndedEvents() const {
  auto rows = eventStateModel_->GetUnConcludedEvents();
  std::erase_if(rows, [this](const EventStateData& row) { return !HasEnded(row.id); });
  return rows;
}

std::vector<GameElementData> EventSystemService::PrizesFor(const std::string& eventID, int rank) const {
  std::vector<GameElementData> won;
  // Rank prizes need the exact rank, while progression prizes are thresholds: with a score of 250
  // and prizes at 100, 200 and 300, the first two are won.
  for (const EventPrizeData& prize : eventConfigModel_->GetRankPrizes(eventID))
    if (prize.value == rank) won.push_back(prize.prize);
  for (const EventPrizeData& prize : eventConfigModel_->GetProgressionPrizes(eventID))
    if (prize.value <= eventStateModel_->GetEventScore(eventID)) won.push_back(prize.prize);
  return won;
}

EventSystemService::Prizes EventSystemService::CollectPrizes(const std::string& eventID) {
  if (!FindById(GetEndedEvents(), eventID)) return Prizes::Rejected("No prizes wait in " + eventID);
  const Prizes prizes;
  const auto onRank = [=, this](const EventLeaderboardData& final) {
    // Asked twice, the second answer finds the event concluded; and a clock that ran ahead may have been set right.
    const auto won = PrizesFor(eventID, final.rank);
    const auto together = gameDB_->SaveTogether();
    // Concluded before the goods go out: if that fails, nothing is given. Both steps run while the
    // SaveTogether value is held.
    if (!FindById(GetEndedEvents(), eventID) || !eventStateModel_->SetConcluded(eventID))
      return prizes.Reject("No prizes wait in " + eventID);
    (*collectGameElementsSignal_)(won);
    prizes.Resolve(won);
  };
  // Passes the failure on, as the returned task would otherwise stay open. The event is then not
  // concluded, so its prizes can be asked for again.
  GetRankAndNeighbours(eventID).Then(this, onRank).Catch(this, [prizes](const std::string& why) {
    prizes.Reject(why);
  });
  return prizes;
}

}  // namespace framework
