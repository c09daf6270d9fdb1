// Films the scene behind a popup once instead of in every frame. Where the processor draws, that is most of its work,
// and a line would lag behind the finger.
#pragma once

#include "engine/draw/Camera.h"
#include "game/Fwd.h"

namespace game {

class StillScene : public Component {
 protected:
  void OnLateUpdate(float) override;
  void OnDisable() override { Release(); }

 private:
  void Film();
  void Release();

  Ref<engine::Camera> camera_;  // off as long as its picture stands in for it
  Ref<SceneObject> picture_;
  glm::vec2 window_{0};
  int frames_ = 0;  // since the window has had its size
};

}  // namespace game
