#include "engine/ui/Element.h"

#include "engine/object/SceneObject.h"

namespace engine {

void Graphic::Show(DrawList& list, const Scope& own) {
  const Pane* pane = Object().GetPane();
  if (!pane || !IsRunning()) return;
  Scope scope = own;
  scope.catchesPointer &= catchesPointer;
  list.items.push_back(
      {this, GetTransform().Matrix(), pane->Area(), color.WithAlpha(color.a * own.alpha), material.get(), scope});
}

void CanvasGroup::Widen(Scope& own) {
  own.alpha *= alpha;
  own.catchesPointer &= catchesPointer;
}

void Mask::Narrow(DrawList& list, Scope& below) const {
  const Pane* pane = Object().GetPane();
  if (!pane) return;
  list.clips.push_back({below.clip, GetTransform().Matrix(), pane->Area(), soft});
  below.clip = static_cast<int>(list.clips.size()) - 1;
}

bool IsInteractable(const SceneObject& object) {
  for (const SceneObject* at = &object; at; at = at->Parent())
    if (const auto* group = at->Get<CanvasGroup>(); group && group->IsRunning() && !group->interactable) return false;
  return true;
}

}  // namespace engine
