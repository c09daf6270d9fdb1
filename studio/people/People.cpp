#include "studio/people/People.h"

#include "engine/frame/World.h"
#include "studio/people/Role.h"

namespace studio {

void AddPeople(World& world) {
  world.types.Add<PavoRoleShadow>();
  world.contexts.AddBinder("game", [](Context& game) { game.BindShared<PavoRoleControl, PavoRoleDressedSignal>(); });
}

}  // namespace studio
