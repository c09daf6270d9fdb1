#include "studio/tools/Following.h"

#include <glm/gtx/quaternion.hpp>

#include "engine/draw/Collider.h"
#include "engine/frame/World.h"

namespace studio {
namespace {

// From one direction to another on the way around the origin, the length changing evenly.
glm::vec3 Around(const glm::vec3& from, const glm::vec3& to, float share) {
  const float start = glm::length(from), end = glm::length(to);
  if (start == 0 || end == 0) return glm::mix(from, to, share);
  const glm::quat turn = glm::rotation(from / start, to / end);
  return glm::slerp(glm::quat(1, 0, 0, 0), turn, share) * (from / start) * glm::mix(start, end, share);
}

}  // namespace

glm::vec3 PavoSceneObjectFollow::FocalPoint() const {
  return m_FollowTargetTrans->transform.ToWorld(m_FollowTargetOffset);
}

void PavoSceneObjectFollow::Init() {
  m_Inited = true;
  m_CurrRotateAngle = {0, 0};
  m_ExpectedOffset = GetTransform().Position() - FocalPoint();
  if (const float distance = glm::length(m_ExpectedOffset); distance > 0) {
    m_ExpectedOffset *= std::clamp(distance, followDistanceRange.From, followDistanceRange.To) / distance;
    GetTransform().SetPosition(FocalPoint() + m_ExpectedOffset);
  }
  m_FollowInitOffset = m_ExpectedOffset;
}

void PavoSceneObjectFollow::InitFollowTarget(SceneObject& target, const glm::vec3& focalPointOffset) {
  m_FollowTargetTrans = target;
  m_FollowTargetOffset = focalPointOffset;
  Init();
}

void PavoSceneObjectFollow::Zoom(float delta) {
  const float distance = glm::length(m_ExpectedOffset);
  if (delta == 0 || distance == 0) return;
  m_ExpectedOffset *= std::clamp(distance - delta, followDistanceRange.From, followDistanceRange.To) / distance;
}

void PavoSceneObjectFollow::Rotate(glm::vec2 angle) {
  m_CurrRotateAngle += angle;
  if (horizontalAngleRange)
    m_CurrRotateAngle.x = std::clamp(m_CurrRotateAngle.x, horizontalAngleRange->From, horizontalAngleRange->To);
  m_CurrRotateAngle.y = std::clamp(m_CurrRotateAngle.y, verticalAngleRange.From, verticalAngleRange.To);
  const float distance = glm::length(m_ExpectedOffset);
  const glm::vec3 turned = glm::angleAxis(glm::radians(m_CurrRotateAngle.x), glm::vec3(0, 1, 0)) * m_FollowInitOffset;
  const glm::vec3 raised = glm::angleAxis(glm::radians(m_CurrRotateAngle.y), GetTransform().Right()) * turned;
  if (glm::length(raised) > 0) m_ExpectedOffset = glm::normalize(raised) * distance;
}

void PavoSceneObjectFollow::ReturnInitPosition() {
  m_ExpectedOffset = m_FollowInitOffset;
  m_CurrRotateAngle = {0, 0};
}

bool PavoSceneObjectFollow::AvoidObstruction(glm::vec3& offset) const {
  const float distance = glm::length(offset);
  if (!obstructionLayerMask || distance == 0) return false;
  const auto hit = engine::CastRay(GetWorld(), {FocalPoint(), offset / distance}, distance, *obstructionLayerMask);
  if (!hit || m_FollowTargetTrans == hit->Object()) return false;
  offset = hit->point - FocalPoint();
  return true;
}

void PavoSceneObjectFollow::OnLateUpdate(float seconds) {
  if (!m_Inited || !m_FollowTargetTrans) return;
  const glm::vec3 focus = FocalPoint(), current = GetTransform().Position() - focus;
  glm::vec3 offset = m_ExpectedOffset;
  const bool isHidden = AvoidObstruction(offset);
  if (followDumpping) {
    if (glm::all(glm::lessThanEqual(glm::abs(current - offset), glm::vec3(0.0001f)))) return;
    const float share = std::clamp(*followDumpping * seconds, 0.f, 1.f);
    offset = isHidden ? glm::mix(current, offset, share) : Around(current, offset, share);
  }
  GetTransform().SetPosition(focus + offset);
  GetTransform().LookAt(focus);
  OnMoveEvent(*this);
}

void CommonTransFollow::OnLateUpdate(float) {
  if (!needFollowTarget || !moveParent || !movePos || !focusPos) return;
  moveParent->transform.SetPosition(movePos->transform.Position());
  moveParent->transform.LookAt(focusPos->transform.Position());
}

}  // namespace studio
