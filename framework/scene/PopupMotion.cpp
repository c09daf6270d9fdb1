#include "framework/scene/PopupMotion.h"

#include "engine/frame/World.h"
#include "engine/ui/Element.h"

namespace framework {
namespace {

using engine::CanvasGroup;
using engine::Ease;

constexpr float popIn = 0.28f, popOut = 0.16f, fade = 0.2f, smallest = 0.7f, leaving = 0.85f;

engine::Tween& FadeTo(SceneObject& object, float alpha, float seconds) {
  CanvasGroup& group = object.GetOrAdd<CanvasGroup>();
  return object.GetWorld()
      .tweens.Change<float>(object, group.alpha, alpha, seconds, [&group](const float& now) { group.alpha = now; })
      .InRealTime();
}

void Scale(SceneObject& object, float to, float seconds, Ease ease) {
  object.GetWorld().tweens.Scale(object, glm::vec3(to), seconds).Easing(ease).InRealTime();
}

}  // namespace

void PopIn(SceneObject& popup) {
  engine::Tweens& tweens = popup.GetWorld().tweens;
  CanvasGroup& group = popup.GetOrAdd<CanvasGroup>();
  if (!tweens.IsRunning(popup)) {
    group.alpha = 0;
    popup.transform.SetLocalScale(glm::vec3(smallest));
  }
  tweens.Cancel(popup);
  group.interactable = true;
  Scale(popup, 1, popIn, Ease::BackOut);
  FadeTo(popup, 1, popIn / 2);
}

void PopOut(SceneObject& popup, std::function<void()> gone) {
  popup.GetWorld().tweens.Cancel(popup);
  popup.GetOrAdd<CanvasGroup>().interactable = false;
  Scale(popup, leaving, popOut, Ease::QuadIn);
  FadeTo(popup, 0, popOut).Then(std::move(gone));
}

void FadeIn(SceneObject& object) {
  CanvasGroup& group = object.GetOrAdd<CanvasGroup>();
  if (!object.IsSelfActive()) group.alpha = 0;
  group.catchesPointer = true;
  object.SetActive(true);
  object.GetWorld().tweens.Cancel(object);
  FadeTo(object, 1, fade);
}

void FadeOut(SceneObject& object) {
  object.GetOrAdd<CanvasGroup>().catchesPointer = false;
  object.GetWorld().tweens.Cancel(object);
  FadeTo(object, 0, fade).Then([&object] { object.SetActive(false); });
}

}  // namespace framework
