#include "studio/touch/Touch.h"

#include "engine/frame/World.h"
#include "studio/touch/TouchPriority.h"

namespace studio {

void AddTouch(World& world) {
  world.types.Add<GameFingerGestureControl, PavoFingerGestureController, PavoTouchPriorityControl>();
  world.contexts.AddBinder("game", [](Context& game) {
    game.BindShared<TapGestureSignal, DragGestureSignal, SwipeGestureSignal, PinchGestureSignal,
                    TwoFingerDragGestureSignal, TwistGestureSignal, DownEventSignal, UpEventSignal,
                    EnableFingerGestureSignal, GestureSignals>();
  });
}

}  // namespace studio
