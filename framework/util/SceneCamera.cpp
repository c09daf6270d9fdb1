#include "framework/util/SceneCamera.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/World.h"
#include "engine/ui/Interface.h"

namespace framework {

using engine::Camera;

glm::vec2 GetViewportCenterInWorldPoint(const Camera& camera, float targetZ) {
  const float distance = targetZ - camera.GetTransform().Position().z;
  return (camera.ViewportToWorld({1, 1, distance}) - camera.ViewportToWorld({0, 0, distance})) / 2.f;
}

glm::vec2 GetScreenCenterInWorldPoint(const Camera& camera) {
  return GetViewportCenterInWorldPoint(camera, 0);
}

float GetLeftMostCameraPosInScene(const Camera& camera, const glm::vec3& leftEdge) {
  return leftEdge.x + GetViewportCenterInWorldPoint(camera, leftEdge.z).x;
}
float GetRightMostCameraPosInScene(const Camera& camera, const glm::vec3& rightEdge) {
  return rightEdge.x - GetViewportCenterInWorldPoint(camera, rightEdge.z).x;
}
float GetTopMostCameraPosInScene(const Camera& camera, const glm::vec3& topEdge) {
  return topEdge.y - GetViewportCenterInWorldPoint(camera, topEdge.z).y;
}
float GetBottomMostCameraPosInScene(const Camera& camera, const glm::vec3& bottomEdge) {
  return bottomEdge.y + GetViewportCenterInWorldPoint(camera, bottomEdge.z).y;
}

glm::vec2 GetAdjustedWorldCenterPoint(const Camera& camera, const SceneEdges& edges, glm::vec2 place) {
  return {std::max(GetLeftMostCameraPosInScene(camera, edges.left),
                   std::min(place.x, GetRightMostCameraPosInScene(camera, edges.right))),
          std::max(GetBottomMostCameraPosInScene(camera, edges.bottom),
                   std::min(place.y, GetTopMostCameraPosInScene(camera, edges.top)))};
}

bool IsTouchingUi(const World& world) {
  return world.interface && world.interface->events.IsOverInterface(world.machine.input->Pointer());
}

glm::vec3 TouchPointToWorldPoint(const Camera& camera) {
  const glm::vec2 pointer = camera.GetWorld().machine.input->Pointer();
  return camera.ScreenToWorld({pointer, std::abs(camera.GetTransform().Position().z)});
}

void CameraMovementData::FixCameraToBoundries(const SceneEdges& edges) const {
  glm::vec3 place = cameraTransform->transform.Position();
  const glm::vec2 allowed = GetAdjustedWorldCenterPoint(*contentCamera, edges, place);
  if (allowHorizontalMove) place.x = allowed.x;
  if (allowVerticalMove) place.y = allowed.y;
  cameraTransform->transform.SetPosition(place);
}

void SceneCamera::OnUpdate(float) {
  const auto& camera = *Object().Get<Camera>();
  const glm::vec2 seen = camera.PixelSize();
  const float widest = std::max(camera.aspect.value_or(seen.x / seen.y), 1.f);
  const float distance = widest * orthographicSize * 0.5f * std::tan(glm::radians(camera.fieldOfView));
  const glm::vec3 middle = background ? background->transform.Position() : glm::vec3(0);
  const glm::vec3 view = background ? background->transform.Rotation() * normal : normal;
  GetTransform().SetPosition(middle - distance * view);
}

void GestureController::AddListeners() {
  gestures_ = GetWorld().machine.gestures->Recognised.Connect(this, [this](const engine::Gesture& gesture) {
    const glm::vec2 way = glm::abs(gesture.movement);
    if (gesture.kind != engine::GestureKind::Swipe || std::max(way.x, way.y) <= dragThreshold) return;
    Log("Swipe detected");
    OnSwipeEvent();
    swiped();
  });
}

}  // namespace framework
