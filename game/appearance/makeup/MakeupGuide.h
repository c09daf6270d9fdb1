// Places on the heroine's face: a dashed mark blinks where a lifted tool belongs, and there the wipe takes make-up off.
#pragma once

#include "engine/draw/Collider.h"
#include "game/looks/HeroineScene.h"

namespace game {

class MakeupGuideControl : public framework::GameView {
 public:
  void Begin(PavoRoleEntity& role);  // they move with her head
  void End();

  void PlayPosGuide(const char* mark);  // blinks three times
  void Stop();

  std::optional<glm::vec3> Place(const char* mark) const;
  // Where the ray meets one of the zones whose names begin so.
  std::optional<glm::vec3> Touch(const engine::Ray& ray, std::string_view zone) const;

 private:
  Routine Blink();

  Ref<SceneObject> marks_, m_GuideTarget;
  engine::Running blinking_;
};

}  // namespace game
