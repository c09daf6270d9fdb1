// Cameras and things that stay with others.
#pragma once

#include "engine/draw/LayerMask.h"
#include "engine/object/ComponentTypes.h"
#include "studio/Fwd.h"
#include "studio/core/Values.h"

namespace studio {

// Keeps its object, mostly a camera, at some distance from a point on the target, and lets it circle and come closer.
class PavoSceneObjectFollow : public Component {
 public:
  bool followOnStart = true;
  Ref<SceneObject> m_FollowTargetTrans;
  glm::vec3 m_FollowTargetOffset{0};  // of that point, in the target's own space
  PavoFloatRange followDistanceRange{10, 20};
  std::optional<float> followDumpping = 4;             // how quickly it follows; without it at once
  std::optional<PavoFloatRange> horizontalAngleRange;  // degrees from where it began
  PavoFloatRange verticalAngleRange{-20, 75};
  std::optional<engine::LayerMask> obstructionLayerMask = engine::LayerMask::Only(0);  // it comes before what hides it
  FIELDS(PavoSceneObjectFollow, followOnStart, m_FollowTargetTrans, m_FollowTargetOffset, followDistanceRange,
         followDumpping, horizontalAngleRange, verticalAngleRange, obstructionLayerMask)

  Event<PavoSceneObjectFollow&> OnMoveEvent;

  void InitFollowTarget(SceneObject& target, const glm::vec3& focalPointOffset);
  void Zoom(float delta);        // closer above 0
  void Rotate(glm::vec2 angle);  // to the side and up, in degrees
  void ReturnInitPosition();

 protected:
  void OnStart() override {
    if (followOnStart && m_FollowTargetTrans) Init();
  }
  void OnLateUpdate(float seconds) override;

 private:
  void Init();
  glm::vec3 FocalPoint() const;
  bool AvoidObstruction(glm::vec3& offset) const;

  bool m_Inited = false;
  glm::vec3 m_FollowInitOffset{0}, m_ExpectedOffset{0};
  glm::vec2 m_CurrRotateAngle{0};
};

// Moves something to a place, and lets it look at another, in every frame.
class CommonTransFollow : public Component {
 public:
  Ref<SceneObject> moveParent, movePos, focusPos;
  bool needFollowTarget = false;
  FIELDS(CommonTransFollow, moveParent, movePos, focusPos, needFollowTarget)

 protected:
  void OnLateUpdate(float) override;
};

}  // namespace studio
