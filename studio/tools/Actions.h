// Effects over time that are more than one tween. All single movements are the engine's own, see Tweens.
#pragma once

#include "engine/frame/Tween.h"
#include "studio/Fwd.h"

namespace engine {
class Camera;
class Graphic;
}  // namespace engine

namespace studio::PZAction {

// Routines that whoever starts them owns.
Routine MoveImageAlpha(Ref<engine::Graphic> image, float alpha, float time);  // in real time
Routine MoveCameraRectX(Ref<engine::Camera> camera, float x, float time);     // the camera's part of the screen
Routine MoveSceneObject(Ref<SceneObject> object, glm::vec3 position, glm::vec3 angles, float time, engine::Ease ease,
                        std::function<void()> onEnd = {});

// How far on the screen a distance is that was measured on one 768 high, as a share of its width.
inline float ShareOfWidth(float pixels, glm::vec2 screen) {
  return pixels / (screen.x * 768 / screen.y);
}

}  // namespace studio::PZAction
