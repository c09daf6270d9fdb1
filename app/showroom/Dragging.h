// A list whose items can be taken out and put onto the stage.
#pragma once

#include "engine/object/Template.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ScrollView.h"

namespace app {

class Wardrobe : public engine::Component {
 public:
  std::shared_ptr<engine::Template> cell;
  std::vector<std::shared_ptr<engine::Sprite>> items;
  engine::Ref<engine::ScrollView> list;
  engine::Ref<engine::SceneObject> stage;  // where items may stay
  FIELDS(Wardrobe, cell, items, list, stage)

 private:
  void OnStart() override;
};

}  // namespace app
