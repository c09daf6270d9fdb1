// A short film: pictures that come, move and go, each fading into the next. Films keep the shape of a screen in the
// cinema in every window. What a shot shows is a group of pictures in content.
//
//   co_await film->Play();
#pragma once

#include "game/Fwd.h"

namespace game {

struct Shot {
  Ref<SceneObject> show;
  Ref<SceneObject> far;  // within it, what lies further off and so goes a shorter way
  float seconds = 5;
  glm::vec2 from{0}, to{0};
  float zoomFrom = 1, zoomTo = 1;
  FIELDS(Shot, show, far, seconds, from, to, zoomFrom, zoomTo)
};

class Film : public Component {
 public:
  std::vector<Shot> shots;
  float fade = .7f;
  FIELDS(Film, shots, fade)

  Routine Play();  // the last shot stays

 protected:
  void OnUpdate(float seconds) override;

 private:
  void Begin(const Shot& shot);
};

}  // namespace game
