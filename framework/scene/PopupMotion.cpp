#include "framework/scene/PopupMotion.h"

#include "engine/frame/World.h"
#include "engine/ui/Element.h"
#include "engine/ui/UiTweens.h"

namespace framework {
namespace {

using engine::CanvasGroup;
using engine::Ease;

constexpr float popIn = 0.28f, popOut = 0.16f, fade = 0.2f, smallest = 0.7f, leaving = 0.85f;
constexpr float behind = 0.86f, pale = 0.35f;

engine::Tween& FadeTo(SceneObject& object, float alpha, float seconds) {
  return engine::Fade(object.GetOrAdd<CanvasGroup>(), alpha, seconds).InRealTime();
}

engine::Tween& Scale(SceneObject& object, float to, float seconds, Ease ease) {
  return object.GetWorld().tweens.Scale(object, glm::vec3(to), seconds).Easing(ease).InRealTime();
}

void Arrive(SceneObject& popup, std::function<void()> there) {
  popup.Get<CanvasGroup>()->interactable = true;
  FadeTo(popup, 1, popIn / 2);
  Scale(popup, 1, popIn, Ease::BackOut).Then(std::move(there));
}

}  // namespace

void PopIn(SceneObject& popup, std::function<void()> there) {
  engine::Tweens& tweens = popup.GetWorld().tweens;
  CanvasGroup& group = popup.GetOrAdd<CanvasGroup>();
  if (!tweens.IsRunning(popup)) {
    group.alpha = 0;
    popup.transform.SetLocalScale(glm::vec3(smallest));
  }
  tweens.Cancel(popup);
  Arrive(popup, std::move(there));
}

void PopOut(SceneObject& popup, std::function<void()> gone) {
  popup.GetWorld().tweens.Cancel(popup);
  popup.GetOrAdd<CanvasGroup>().interactable = false;
  Scale(popup, leaving, popOut, Ease::QuadIn);
  FadeTo(popup, 0, popOut).Then(std::move(gone));
}

void StepBack(SceneObject& popup) {
  popup.GetWorld().tweens.Cancel(popup);
  CanvasGroup& group = popup.GetOrAdd<CanvasGroup>();
  group.interactable = group.catchesPointer = false;
  Scale(popup, behind, popIn, Ease::QuadOut);
  FadeTo(popup, pale, popIn);
}

void StepForward(SceneObject& popup, std::function<void()> there) {
  popup.GetWorld().tweens.Cancel(popup);
  popup.GetOrAdd<CanvasGroup>().catchesPointer = true;
  Arrive(popup, std::move(there));
}

void FadeIn(SceneObject& object) {
  CanvasGroup& group = object.GetOrAdd<CanvasGroup>();
  if (!object.IsSelfActive()) group.alpha = 0;
  group.catchesPointer = true;
  object.SetActive(true);
  object.GetWorld().tweens.Cancel(object);
  FadeTo(object, 1, fade);
}

void FadeOut(SceneObject& object, std::function<void()> gone) {
  object.GetOrAdd<CanvasGroup>().catchesPointer = false;
  object.GetWorld().tweens.Cancel(object);
  FadeTo(object, 0, fade).Then([&object, gone = std::move(gone)] {
    object.SetActive(false);
    if (gone) gone();
  });
}

}  // namespace framework
