// What drawn scenes are moved by.
#pragma once

#include "engine/object/ComponentTypes.h"
#include "game/Fwd.h"

namespace game {

// What lies further away moves less: follows another object along the street by a share of its way, and comes near with
// it.
class Parallax : public Component {
 public:
  Ref<SceneObject> follows;
  float share = 0.5f;
  FIELDS(Parallax, follows, share)

 protected:
  void OnStart() override {
    height_ = Object().GetPane()->AnchoredPosition().y;
    Follow();
  }
  void OnLateUpdate(float) override { Follow(); }

 private:
  void Follow() {
    engine::Pane& pane = *Object().GetPane();
    const glm::vec2 place = follows->GetPane()->AnchoredPosition();
    const glm::vec3& scale = follows->transform.LocalScale();
    Object().transform.SetLocalScale(scale);
    pane.SetAnchoredPosition({place.x * share, height_ * scale.y + place.y});
  }

  float height_ = 0;
};

}  // namespace game
