#include "framework/online/live/Live.h"

#include "engine/object/Template.h"
#include "framework/online/live/EventViews.h"
#include "framework/online/live/Matches.h"
#include "framework/online/live/Realtime.h"
#include "framework/online/live/Teams.h"

namespace framework {

void AddLiveTypes(ComponentTypes& types) {
  types.Add<EventAvailableView, EventCurentView, EventExtendedView, EventPlayerNameView>();
  types.Add<AndroidMultiplayerView, MultiplayerButtonView>();
}

void BindLive(Context& main) {
  main.BindShared<EventConfigModel, EventStateModel, EventSystemService, EventEndedSignal, EventConcludedSignal,
                  PlayForEventSignal>();
  main.BindShared<TeamStateModel, TeamSyncService, TeamStateUpdatedSignal, TeamScoreUpdatedSignal>();
  main.BindShared<MatchStateModel, MatchStartSignal, MatchEndSignal, MatchRestoreSignal, MatchScoreUpdatedSignal,
                  RequestMatchStartSignal>();
  main.BindShared<RequestMultiplayerMatchSignal, RequestMultiplayerQuickMatchSignal, RequestMultiplayerInviteSignal,
                  RequestMultiplayerWaitingRoomSignal>();
}

}  // namespace framework
