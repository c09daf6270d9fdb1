#include "studio/ui/Ui.h"

#include "engine/frame/World.h"
#include "studio/ui/ItemList.h"

namespace studio {

void AddUi(World& world) {
  world.types
      .Add<ItemCell, ItemList, PavoLockableStateControl, PavoScrollControl, PavoScrollDragButton, PavoUIDragButton>();
}

}  // namespace studio
