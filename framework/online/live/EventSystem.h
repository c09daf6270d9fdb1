// Which event runs, who leads it and what the player has won. One event runs at a time: the one that began first.
//
//   for (const EventConfigData& event : events->GetAvailableEvents())
//     events->RegisterToEvent(event.id).Then(this, [](const EventStateData& mine) { ... });
//   events->UpdateEventScore(event.id, score);  // after each match; only the best counts
//   for (const EventStateData& mine : events->GetEndedEvents()) events->CollectPrizes(mine.id);
#pragma once

#include "engine/device/Random.h"
#include "framework/online/economy/Goods.h"
#include "framework/online/live/Events.h"
#include "framework/online/people/Identity.h"
#include "framework/online/people/Pictures.h"
#include "framework/sync/ModelSync.h"
#include "framework/sync/NetworkCheck.h"
#include "framework/sync/PlayerInfo.h"

namespace framework {

struct LeaderboardPlayerData {
  std::int64_t playerId = 0;
  int score = 0, rank = 0;
  std::string playerName;
  FIELDS(LeaderboardPlayerData, playerId, score, rank, playerName)
};

struct EventLeaderboardData {
  int rank = -1;  // the player's, if she is among them
  std::vector<LeaderboardPlayerData> leaderboardData;
};

enum class EventDispatch { noInternet, showCurrent, showAvailable, noEvents, requestFailed };  // what a screen shows
ENUM_NAMES(EventDispatch, noInternet, showCurrent, showAvailable, noEvents, requestFailed)

struct EventEndedSignal : engine::Signal<const std::string& /*event*/> {};

class EventSystemService : public Tagged, public engine::Alive {
 public:
  using Row = engine::Task<EventStateData>;
  using Leaderboard = engine::Task<EventLeaderboardData>;
  using Prizes = engine::Task<std::vector<GameElementData>>;

  void PostConstruct() { LoadAvailableEventBannersToCache(); }
  engine::DateTime Now() const { return clock_->ToUtc(serverTime_->GetLocalTime()); }

  // At most one each. Whoever asks first after an event has ended sets off EventEndedSignal.
  std::vector<EventConfigData> GetAvailableEvents();
  std::vector<EventStateData> GetCurrentEvents();  // in which the player takes part
  bool HaveAvailableEvents() { return !GetAvailableEvents().empty(); }
  bool HaveCurrentEvents() { return !GetCurrentEvents().empty(); }
  EventDispatch CheckEventState();

  Row RegisterToEvent(const std::string& eventID);
  Row RegisterToEvent();  // to the one that runs
  void UpdateEventScore(const std::string& eventID, int score);
  std::string GetRandomLevelForEvent(std::string_view eventID) const;  // empty when it has none

  Leaderboard GetTopLeaderboard(const std::string& eventID);  // without rows when it cannot be had
  Leaderboard GetRankAndNeighbours(const std::string& eventID);

  engine::Ticks TimeUntilEventEnds(std::string_view eventId) const;  // negative once it has ended
  // "{0} days", and below one day "{0}:{1:02}:{2:02}". Empty once it has ended.
  std::string TimeUntilEventEndsFormatted(std::string_view eventId, const std::string& dailyTimeFormat,
                                          const std::string& intraDayTimeFormat) const;

  std::vector<EventStateData> GetEndedEvents() const;  // whose prizes wait
  // For her final rank and her score, once; then the event is concluded.
  Prizes CollectPrizes(const std::string& eventID);

  void LoadAvailableEventBannersToCache();

 private:
  std::optional<EventConfigData> NextEvent() const;
  bool HasEnded(std::string_view eventID) const;
  void HandleRegisterToEventResponse(const std::string& eventID, const ServerReply& reply, const Row& row);
  bool Store(const EventStateData& row);
  std::vector<GameElementData> PrizesFor(const std::string& eventID, int rank) const;

  Inject<ServerTime> serverTime_;
  Inject<engine::WallClock> clock_;
  Inject<engine::Random> random_;
  Inject<EventConfigModel> eventConfigModel_;
  Inject<EventStateModel> eventStateModel_;
  Inject<ConnectionHandler> connectionHandler_;
  Inject<NetworkCheck> networkCheck_;
  Inject<ModelSyncService> modelSyncService_;
  Inject<IGameDB> gameDB_;
  Inject<SyncSharedStateSignal> syncSharedStateSignal_;
  Inject<PlayerInfoService> playerInfoService_;
  Inject<SocialStateModel> socialStateModel_;
  Inject<RemoteImageService> remoteImageService_;
  Inject<CollectGameElementsSignal> collectGameElementsSignal_;
  Inject<EventEndedSignal> eventEndedSignal_;
  std::string next_;  // the event that was next when somebody last asked
};

}  // namespace framework
