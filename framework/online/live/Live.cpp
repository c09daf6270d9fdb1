#include "framework/online/live/Live.h"

#include "framework/online/live/EventViews.h"
#include "framework/online/live/Teams.h"

namespace framework {

void BindLive(Context& main) {
  main.BindShared<EventConfigModel, EventStateModel, EventSystemService, EventEndedSignal, EventConcludedSignal,
                  PlayForEventSignal>();
  main.BindShared<TeamStateModel, TeamSyncService, TeamStateUpdatedSignal, TeamScoreUpdatedSignal>();
}

}  // namespace framework
