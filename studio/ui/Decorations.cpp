#include "studio/ui/Decorations.h"

#include "engine/animate/Animator.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/frame/World.h"
#include "studio/core/Resources.h"

namespace studio {

using engine::Seconds;

void UIAutoActive::OnStart() {
  timeRecord = GetWorld().clock.Time() + delayTime;
}

void UIAutoActive::OnUpdate(float) {
  const double now = GetWorld().clock.Time();
  if (!targetAnimObj || stopEffect || timeRecord >= now) return;
  targetAnimObj->SetActive(!targetAnimObj->IsSelfActive());
  timeRecord = now + timeDuration;
}

void UIAutoActive::ShowEffect(bool pShow) {
  stopEffect = pShow;
  timeRecord = pShow ? GetWorld().clock.Time() + delayTime : 0;
  if (targetAnimObj) targetAnimObj->SetActive(pShow);
}

void UIAutoRotate::OnUpdate(float seconds) {
  const float speed = glm::length(rotateAxis);
  if (targetAnimObj && !stopEffect && speed > 0)
    targetAnimObj->transform.TurnLocal(rotateSpeed * speed * seconds, rotateAxis / speed);
}

void PZRotate::OnUpdate(float seconds) {
  const bool all = m_Rotate_X && m_Rotate_Y && m_Rotate_Z;
  if (m_Rotate_X && !all) GetTransform().TurnLocal(speed * seconds, {1, 0, 0});
  if (m_Rotate_Y && !all) GetTransform().TurnLocal(speed * seconds, {0, 1, 0});
  if (m_Rotate_Z) GetTransform().TurnLocal(speed * seconds, {0, 0, 1});
}

void UIAutoTransform::OnStart() {
  if (!tweenTarget) tweenTarget = Object();
  SceneObject& object = *tweenTarget;
  engine::Transform& transform = object.transform;
  auto& tweens = GetWorld().tweens;
  const auto go = [](const Way& way, engine::Tween& tween) {
    tween.Easing(way.tweenType);
    if (way.loopType == engine::WrapMode::Loop) tween.Repeat(0);
    if (way.loopType == engine::WrapMode::PingPong) tween.Repeat(0, engine::Loop::BackAndForth);
  };
  if (pos.change) {
    if (pos.forceStart) pos.isLocal ? transform.SetLocalPosition(pos.start) : transform.SetPosition(pos.start);
    go(pos, pos.isLocal ? tweens.MoveLocal(object, pos.end, pos.time) : tweens.Move(object, pos.end, pos.time));
  }
  if (eulr.change) {
    if (eulr.forceStart) eulr.isLocal ? transform.SetLocalEuler(eulr.start) : transform.SetEuler(eulr.start);
    go(eulr, eulr.isLocal ? tweens.TurnLocal(object, eulr.end, eulr.time) : tweens.Turn(object, eulr.end, eulr.time));
  }
  if (scale.change) {
    if (scale.forceStart) transform.SetLocalScale(scale.start);
    go(scale, tweens.Scale(object, scale.end, scale.time));
  }
}

Routine SpriteAnimation::Play() {
  auto* picture = Object().Get<engine::Picture>();
  const std::size_t count = m_Sprites.size();
  if (!picture || StartFarme < 0) co_return;
  for (auto i = static_cast<std::size_t>(StartFarme); i < count; i = (i + 1) % count) {
    picture->sprite = m_Sprites[i];
    co_await Seconds{timeDuration};
  }
}

void SpriteChangeAnimation::OnEnable() {
  mList.clear();
  mIndex = 0;
  for (int number = initIndex + 1; number <= maxIndex + 1; ++number)
    mList.push_back(ResourceManager::Of(GetWorld()).Load<engine::Sprite>(fmt::format("{}{:03}", mPrefix, number)));
  if (!mList.empty()) Show();
}

void SpriteChangeAnimation::OnUpdate(float seconds) {
  if (mList.size() <= 1 || framesPerSecond <= 0) return;
  mDelta += seconds;
  const float period = 1.f / static_cast<float>(framesPerSecond);
  if (mDelta <= period) return;
  mDelta -= period;
  mIndex = (mIndex + 1) % mList.size();
  Show();
}

void SpriteChangeAnimation::Show() const {
  auto* picture = Object().Get<engine::Picture>();
  if (!picture) return;
  picture->sprite = mList[mIndex];
  if (mSnap && picture->sprite) picture->FitToSprite();
}

Routine ParticleDestroy::Leave() {
  co_await Seconds{static_cast<float>(time)};
  Object().Destroy();
}

void ParticleAutoDestory::OnStart() {
  if (auto* particles = Object().Get<engine::ParticleSystem>()) particles->autoDestroy = true;
}

void GameStarMoveView::OnUpdate(float) {
  if (targetTrans) GetTransform().SetLocalPosition({glm::vec2(targetTrans->transform.LocalPosition()), 0});
}

Routine RotateGuide::Hint() {
  co_await Seconds{1};
  for (;;) {
    if (auto* animator = Object().Get<engine::Animator>()) animator->Play("hint_ani");
    co_await Seconds{5};
  }
}

void SceneObjMoveControl::OnUpdate(float seconds) {
  constexpr float edge = 3000;
  glm::vec3 place = GetTransform().LocalPosition();
  place.x += seconds * static_cast<float>(speed);
  if (std::abs(place.x) > edge) place.x = speed < 0 ? edge : -edge;
  GetTransform().SetLocalPosition(place);
}

}  // namespace studio
