#include "studio/people/CharacterAnimation.h"

#include "engine/frame/World.h"

namespace studio {

using engine::AnimatorController;
using engine::WrapMode;

void PZCharacterAnimation::SetAnimatorController(const std::string& name) {
  const auto controller = GetWorld().assets->Find<AnimatorController>(name);
  if (!controller) return engine::Error("AnimatorController is null : {}", name);
  animator().SetController(std::make_shared<AnimatorController>(*controller));  // hers, since clips in it are replaced
}

std::shared_ptr<const Clip> PZCharacterAnimation::FindClip(const PZAnimationData& data) const {
  const auto& controller = animator().Controller();
  if (!controller) return nullptr;
  if (const auto* state = controller->states.Find(data.AnimName)) return controller->ClipOf(*state);
  const bool isElsewhere = controller->replaceable && !data.AssetsPath.empty();
  return isElsewhere ? GetWorld().assets->Load<Clip>(data.AssetsPath + "/" + data.AnimName) : nullptr;
}

float PZCharacterAnimation::GetAnimatinClipLength(const PZAnimationData& data) const {
  const auto clip = FindClip(data);
  if (!clip) return 0;
  const auto* state = animator().Controller()->states.Find(data.AnimName);
  const float speed = animator().Speed() * (state ? state->speed : 1);
  return clip->length * (speed < 0 ? data.normalizedTime : 1 - data.normalizedTime) / std::abs(speed);
}

void PZCharacterAnimation::PlayList(std::vector<PZAnimationData> list) {
  if (list.empty() || !Object().IsActive()) return;
  m_PlayAnimationList.assign(std::make_move_iterator(list.begin()), std::make_move_iterator(list.end()));
  Next();
}

engine::Running PZCharacterAnimation::StartPlay(const PZAnimationData& data) {
  Play(data);
  return playing_;
}

void PZCharacterAnimation::Next() {
  PZAnimationData data = std::move(m_PlayAnimationList.front());
  m_PlayAnimationList.pop_front();
  Stop();
  playing_ = {};
  const engine::Running started = StartRoutine(PlayOne(std::move(data)));
  if (!playing_.IsRunning()) playing_ = started;
}

void PZCharacterAnimation::SwitchAnimation() {
  const PZAnimationData next = m_AniData ? m_AniData->GetNextAnimData() : PZAnimationData();
  if (!next.AnimName.empty()) Play(next);
}

void PZCharacterAnimation::Stop() {
  playing_.Stop();
}

Routine PZCharacterAnimation::PlayOne(PZAnimationData data) {
  const auto clip = FindClip(data);
  if (!clip) {
    engine::Error("Animation lost : {}", data.AnimName);
    co_return;
  }
  AnimatorController& controller = *animator().Controller();
  const bool isHers = controller.states.Has(data.AnimName);
  if (!isHers) controller.SetOverride(stanceAnimStateName, clip);
  const std::string& state = isHers ? data.AnimName : stanceAnimStateName;
  m_OnPlayAnimation(data);
  if (playing_.IsRunning()) co_return;  // a listener has chosen another
  if (m_CrossEnable) {
    animator().CrossFade(state, .1f, data.normalizedTime);
  } else {
    animator().Play(state, data.normalizedTime);
  }
  if (m_SoundEnable) audio->StopOnTarget(&Object());
  do {
    if (m_SoundEnable && !data.Audio.empty()) audio->PlayOnTarget(&Object(), data.Audio, false);
    co_await engine::Seconds{GetAnimatinClipLength(data)};
  } while (data.mWrapMode == WrapMode::Loop);
  if (data.mWrapMode == WrapMode::ClampForever) co_await engine::Until{[] { return false; }};

  // The next one stops this routine, which still runs on to its end.
  if (!m_PlayAnimationList.empty()) {
    Next();
  } else if (m_AutoSwitchEanble) {
    SwitchAnimation();
  }
  m_OnFinishAnimation(data);
}

}  // namespace studio
