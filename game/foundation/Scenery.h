// What drawn scenes are moved by.
#pragma once

#include "engine/object/ComponentTypes.h"
#include "game/Fwd.h"

namespace game {

// What lies further away moves less: follows another object along the street by a share of its way.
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

// Drives along the street and comes back at its other end.
class Traffic : public Component {
 public:
  float speed = 100, length = 0;  // units a second; below 0 to the left
  FIELDS(Traffic, speed, length)

 protected:
  void OnUpdate(float seconds) override {
    constexpr float outside = 200;
    engine::Pane& pane = *Object().GetPane();
    glm::vec2 at = pane.AnchoredPosition() + glm::vec2(speed * seconds, 0);
    if (speed > 0 && at.x > length + outside) at.x = -outside;
    if (speed < 0 && at.x < -outside) at.x = length + outside;
    pane.SetAnchoredPosition(at);
  }
};

}  // namespace game
