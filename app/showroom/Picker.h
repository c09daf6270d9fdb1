// Tells what the pointer touches on a figure: the part, its triangle, texture coordinates and normal.
#pragma once

#include "engine/draw/Camera.h"
#include "engine/ui/Text.h"
#include "studio/people/Role.h"

namespace app {

class Picker : public framework::GameView {
 public:
  engine::Ref<engine::SceneObject> figure;  // none: whom the scene is about
  engine::Ref<engine::Camera> camera;
  engine::Ref<engine::SceneObject> panel, mark;  // the mark stays on the spot while she moves
  engine::Ref<engine::Text> title, text;
  FIELDS(Picker, figure, camera, panel, mark, title, text)

 private:
  void OnStart() override;
  void OnLateUpdate(float seconds) override;
  void Pick(glm::vec2 at);
  void Follow();

  engine::Inject<studio::PavoRoleControl> roles;
  engine::Ref<engine::SolidRenderer> part_;
  std::uint16_t corners_[3] = {};
  glm::vec3 shares_{0};
  float left_ = 0;  // until the facts go
};

}  // namespace app
