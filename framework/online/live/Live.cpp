#include "framework/online/live/Live.h"

#include "framework/online/live/EventSystem.h"
#include "framework/online/live/Matches.h"
#include "framework/online/live/Realtime.h"
#include "framework/online/live/Teams.h"

namespace framework {

void BindLive(Context& main) {
  main.BindShared<EventConfigModel, EventStateModel, EventSystemService, EventEndedSignal, EventConcludedSignal>();
  main.BindShared<TeamStateModel, TeamSyncService, TeamStateUpdatedSignal, TeamScoreUpdatedSignal>();
  main.BindShared<MatchStateModel, MatchStartSignal, MatchEndSignal, MatchRestoreSignal, MatchScoreUpdatedSignal,
                  RequestMatchStartSignal>();
  main.BindShared<RequestMultiplayerMatchSignal, RequestMultiplayerQuickMatchSignal, RequestMultiplayerInviteSignal,
                  RequestMultiplayerWaitingRoomSignal>();
}

}  // namespace framework
