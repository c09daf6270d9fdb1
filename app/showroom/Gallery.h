// Lets a few spools run with each kind of easing.
#pragma once

#include "engine/object/ComponentTypes.h"

namespace app {

class Gallery : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> lane;  // holds "Name" and "Runner"; the others are copied from it
  int count = 6;
  FIELDS(Gallery, lane, count)
  OPERATIONS(Gallery, Run, Turn)

  void Run();   // there or back
  void Turn();  // to the next easings

 private:
  void OnStart() override;
  void Label();

  std::vector<engine::Ref<engine::SceneObject>> lanes_;
  int first_ = 0;
  bool there_ = false;
};

}  // namespace app
