// Buttons that follow the finger. One finger moves a button at a time; others that touch it meanwhile are not felt.
#pragma once

#include "studio/core/Buttons.h"
#include "studio/core/MainController.h"

namespace engine {
class ScrollView;
}

namespace studio {

class PavoScrollControl;

// Goes back to where it was when the finger leaves it.
class PavoUIDragButton : public PavoUINormalButton, public engine::DragHandler {
 public:
  bool m_EnableBackAnimation = false;
  Ref<SceneObject> m_DragTrans;  // what moves, if not all of the button
  FIELDS_AFTER(PavoUINormalButton, PavoUIDragButton, m_EnableBackAnimation, m_DragTrans)

  bool IsInDrag() const { return m_InDrag; }  // until it is back
  bool IsTouchEnabled() const override { return !m_InDrag && PavoUINormalButton::IsTouchEnabled(); }
  void StopDrag();  // as if the finger had left it
  void JumpBack();  // the same, but it is back at once

  void OnPointerClick(const engine::PointerEvent& event) override {
    if (!event.dragged) OnButtonClick();
  }
  void OnBeginDrag(const engine::PointerEvent& event) final;
  void OnDrag(const engine::PointerEvent& event) final;
  void OnEndDrag(const engine::PointerEvent& event) final;

 protected:
  void OnStart() override;
  void OnDisable() override;
  void OnButtonPress(bool press) override;
  void OnClick() override;

  virtual bool MayDrag() const { return IsTouchEnabled(); }
  virtual void OnPZDragStart(const engine::PointerEvent& event) {}
  virtual void OnPZDragMove(const engine::PointerEvent& event) { FollowPointer(event); }
  virtual void OnPZDragEnd(const engine::PointerEvent& event) { GoBack(); }
  virtual void OnMoveBackFinish();
  virtual void PutBack();
  virtual void EndDrag() { m_InDrag = false; }  // however it ended

  void FollowPointer(const engine::PointerEvent& event);
  void GoBack() { back_ = StartRoutine(MoveBack()); }

  engine::PointerEvent lastDrag_;

 private:
  Routine MoveBack();

  glm::vec3 m_StartPos{0}, m_StartLocalPos{0};
  bool m_InDrag = false;
  engine::Running back_;
};

enum class DragMoveType { Both, Horizontal, Vertical, None };
ENUM_NAMES(DragMoveType, Both, Horizontal, Vertical, None)

// An item of a list. Along the list a drag scrolls; in the item's own direction it lifts the item out, which then hangs
// from the finger: all of it, which may then stay outside, or the part that m_DragTrans names, which always comes back.
class PavoScrollDragButton : public PavoUIDragButton {
 public:
  bool m_EnableMove = true;  // it can be lifted; if not, every drag scrolls
  DragMoveType m_DefaultDragType = DragMoveType::Both;
  bool m_EnableSetPos = true;           // lifted, it follows the finger
  bool AutoBack = false;                // goes back wherever it is dropped
  Ref<PavoScrollControl> m_ScrollView;  // the nearest above, if not said
  FIELDS_AFTER(PavoUIDragButton, PavoScrollDragButton, m_EnableMove, m_DefaultDragType, m_EnableSetPos, AutoBack,
               m_ScrollView)

  void SetDragEnable(bool enable) { m_EnableDrag = enable; }
  bool IsLifted() const { return isLifted_; }
  DragMoveType GetMoveType(glm::vec2 start, glm::vec2 end) const;  // None as long as it cannot be told

  void OnMayDrag(const engine::PointerEvent& event) override;

 protected:
  void OnStart() override;
  void OnClick() override;
  bool MayDrag() const override;
  void OnPZDragStart(const engine::PointerEvent& event) override;
  void OnPZDragMove(const engine::PointerEvent& event) override;
  void OnPZDragEnd(const engine::PointerEvent& event) override;
  void PutBack() override;
  void EndDrag() override;

  virtual void OnStartDarg() {}                                      // it has just been lifted
  virtual bool EnableBack(const engine::PointerEvent& event) const;  // whether it goes back when it is dropped there

 private:
  void Lift(const engine::PointerEvent& event);
  void ReturnToParent();
  bool IsWhole() const { return m_DragTrans == Object(); }

  bool m_EnableDrag = true, isLifted_ = false;
  DragMoveType CurMoveType = DragMoveType::Both;
  Ref<engine::ScrollView> scroll_;
  Ref<SceneObject> m_StartParent;
  int startSiblingIndex = 0;  // below 0: it lay outside already
};

}  // namespace studio
