// What lies further away moves less: follows another object along the street by a share of its way.
#pragma once

#include "engine/object/ComponentTypes.h"
#include "game/Fwd.h"

namespace game {

class Parallax : public Component {
 public:
  Ref<SceneObject> follows;
  float share = 0.5f;
  FIELDS(Parallax, follows, share)

 protected:
  void OnStart() override { Follow(); }
  void OnLateUpdate(float) override { Follow(); }

 private:
  void Follow() {
    engine::Pane& pane = *Object().GetPane();
    pane.SetAnchoredPosition({follows->GetPane()->AnchoredPosition().x * share, pane.AnchoredPosition().y});
  }
};

}  // namespace game
