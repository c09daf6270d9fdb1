#include "app/showroom/Dragging.h"

#include "engine/frame/World.h"
#include "engine/sound/Sound.h"
#include "engine/ui/Interface.h"

namespace app {

void Wardrobe::OnStart() {
  list->Fill(items, [](studio::ItemCell& cell, const std::shared_ptr<engine::Sprite>& sprite) {
    cell.Object().SetName(sprite->name.substr(sprite->name.rfind('/') + 1));
    cell.icon->sprite = sprite;
  });
  drops_ = list->Dropped.Connect(this, [this](studio::ItemCell& cell, glm::vec2 screen) {
    const auto place = GetWorld().interface->ToLocal(*stage, screen);
    cell.AutoBack = !place || !stage->GetPane()->Area().Contains(*place);
    GetWorld().sound->PlayOnce(cell.AutoBack ? "extra/fabric_slide" : "sfx/place_item");
  });
}

}  // namespace app
