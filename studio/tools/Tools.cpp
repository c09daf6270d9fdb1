/*
 * Registers seven component types with the world in a single call; a further component of these
 * tools has to join the list to be registered here.
 */
#include "studio/tools/Tools.h"

#include "engine/frame/World.h"
#include "studio/tools/Following.h"
#include "studio/tools/Materials.h"
#include "studio/tools/Mirror.h"
#include "studio/tools/Sparkle.h"
#include "studio/tools/Transforms.h"

namespace studio {

void AddTools(engine::World& world) {
  world.types.Add<CommonTransFollow, Mirror, PavoRenderQueueSetter, PavoSceneObjectFollow, PavoShowModelFadeView,
                  PavoSkinnedMeshEffect, PavoTransformRotate>();
}

}  // namespace studio
