// A list whose items can be taken out and put onto the stage.
#pragma once

#include "studio/ui/ItemList.h"

namespace app {

class Wardrobe : public engine::Component {
 public:
  std::vector<std::shared_ptr<engine::Sprite>> items;
  engine::Ref<studio::PavoScrollControl> list;
  engine::Ref<engine::SceneObject> stage;  // where items may stay
  FIELDS(Wardrobe, items, list, stage)

 private:
  void OnStart() override;
  engine::Connection drops_;
};

}  // namespace app
