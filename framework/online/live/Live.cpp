#include "framework/online/live/Live.h"

#include "framework/online/live/EventSystem.h"

namespace framework {

void BindLive(Context& main) {
  main.BindShared<EventConfigModel, EventStateModel, EventSystemService, EventEndedSignal, EventConcludedSignal>();
}

}  // namespace framework
