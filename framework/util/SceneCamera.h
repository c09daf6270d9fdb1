// Cameras that belong to a scene: one that stands before its background, and the limits within which one may move.
#pragma once

#include "engine/draw/Camera.h"
#include "engine/input/Gestures.h"
#include "framework/kernel/Views.h"

namespace framework {

// Where a scene ends. The depth of each counts: what is nearer ends sooner.
struct SceneEdges {
  glm::vec3 left{0}, right{0}, top{0}, bottom{0};
};

// Half the width and height of what the camera sees at this depth.
glm::vec2 GetViewportCenterInWorldPoint(const engine::Camera& camera, float targetZ);

glm::vec2 GetScreenCenterInWorldPoint(const engine::Camera& camera);  // the same at depth 0

// How far the camera may go to each side.
float GetLeftMostCameraPosInScene(const engine::Camera& camera, const glm::vec3& leftEdge);
float GetRightMostCameraPosInScene(const engine::Camera& camera, const glm::vec3& rightEdge);
float GetTopMostCameraPosInScene(const engine::Camera& camera, const glm::vec3& topEdge);
float GetBottomMostCameraPosInScene(const engine::Camera& camera, const glm::vec3& bottomEdge);

// The place nearest to this one from which the camera sees nothing beyond the edges. Where it sees more than there is,
// it keeps to the left and lower one.
glm::vec2 GetAdjustedWorldCenterPoint(const engine::Camera& camera, const SceneEdges& edges, glm::vec2 place);

// Whether the finger or the mouse is over the interface.
bool IsTouchingUi(const World& world);

// The place on the plane of depth 0 that the finger or the mouse is at.
glm::vec3 TouchPointToWorldPoint(const engine::Camera& camera);

class CameraMovementData : public Component {
 public:
  Ref<engine::Camera> contentCamera;
  Ref<SceneObject> cameraTransform;  // that moves with the camera on it
  bool allowHorizontalMove = true, allowVerticalMove = true;
  FIELDS(CameraMovementData, contentCamera, cameraTransform, allowHorizontalMove, allowVerticalMove)

  void FixCameraToBoundries(const SceneEdges& edges) const;
};

// On a camera's object: it stands before the background, as far away as a scene of this size needs.
class SceneCamera : public GameView {
 public:
  Ref<SceneObject> background;
  float orthographicSize = 5;
  glm::vec3 normal{0, 0, 1};  // the way it looks, as the background sees it
  FIELDS(SceneCamera, background, orthographicSize, normal)

 protected:
  void OnUpdate(float seconds) override;
};

// Tells of swipes over the scene; those over the interface belong to it.
class GestureController : public GameView {
 public:
  Event<> OnSwipeEvent;
  engine::Calls swiped;
  float dragThreshold = 0.05f;  // pixels that a swipe goes at least, across or up
  FIELDS(GestureController, swiped, dragThreshold)

 protected:
  void AddListeners() override;

 private:
  Connection gestures_;
};

}  // namespace framework
