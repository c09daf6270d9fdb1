#include "studio/core/TweenWidgets.h"

#include <optional>

#include "engine/draw/Renderer.h"
#include "engine/frame/World.h"
#include "engine/ui/Element.h"

namespace studio {

using engine::Color;
using engine::Graphic;
using engine::WrapMode;

// ---------------------------------------------------------------- one movement

engine::Tweens& PavoTweenBase::Tweens() const {
  return GetWorld().tweens;
}

void PavoTweenBase::OnStart() {
  if (!m_IsInited) Init(m_StartByReversed);
}

void PavoTweenBase::OnEnable() {
  if (startAutomatically) Tween();
}

void PavoTweenBase::Init(bool reversed) {
  m_StartByReversed = reversed;
  TweenInit(reversed);
  m_IsInited = true;
}

bool PavoTweenBase::Tween(EndAction endAction) {
  if (!m_IsInited) Init(m_StartByReversed);
  TweenStop();
  engine::Tween* tween = TweenRun(!m_StartByReversed, tweenTime);
  if (!tween) {
    if (endAction) endAction();
    return false;
  }
  if (ignoreTimeScale) tween->InRealTime();
  m_LastTweenId =
      tween->Easing(tweenEaseType).Then([this, endAction = std::move(endAction)] { OnTweenEnded(endAction); });
  return true;
}

void PavoTweenBase::TweenStop() {
  Tweens().Cancel(std::exchange(m_LastTweenId, 0));
}

void PavoTweenBase::OnTweenEnded(const EndAction& endAction) {
  const bool repeats = tweenWrapMode == WrapMode::PingPong || tweenWrapMode == WrapMode::Loop;
  if (repeats && m_TweenLoopCount > 0) --m_TweenLoopCount;
  if (repeats && m_TweenLoopCount != 0) {
    if (tweenWrapMode == WrapMode::PingPong) {
      m_StartByReversed = !m_StartByReversed;
    } else {
      m_IsInited = false;
    }
    Tween(endAction);
    return;
  }
  if (tweenWrapMode == WrapMode::Once) Init(m_StartByReversed);
  if (endAction) endAction();
}

bool PavoTweenBase::TweenLoop(bool reversed, int loopCount, bool pingPong, EndAction endAction) {
  m_StartByReversed = reversed;
  m_TweenLoopCount = loopCount;
  tweenWrapMode = pingPong ? WrapMode::PingPong : WrapMode::Loop;
  return Tween(std::move(endAction));
}

bool PavoTweenBase::TweenOnce(bool reversed, bool reset, EndAction endAction) {
  m_StartByReversed = reversed;
  tweenWrapMode = reset ? WrapMode::Once : WrapMode::ClampForever;
  return Tween(std::move(endAction));
}

// ---------------------------------------------------------------- what can move

namespace {

Color Mix(const Color& from, const Color& to, float share) {
  const auto mix = [=](float a, float b) { return std::lerp(a, b, share); };
  return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}

// The colour of a picture or text, else of what stands in the room; null when there is neither.
std::optional<Color> ColorOf(const SceneObject& object) {
  if (const auto* graphic = object.Get<Graphic>()) return graphic->color;
  auto* renderer = object.Get<engine::Renderer>();
  const auto* material = renderer ? renderer->OwnMaterial() : nullptr;
  return material ? std::optional(material->MainColor()) : std::nullopt;
}

void SetColor(const SceneObject& object, const Color& color) {
  if (auto* graphic = object.Get<Graphic>()) {
    graphic->color = color;
  } else if (auto* renderer = object.Get<engine::Renderer>()) {
    if (auto* material = renderer->OwnMaterial()) material->SetMainColor(color);
  }
}

engine::Tween* TweenToColor(engine::Tweens& tweens, SceneObject& object, const Color& to, float time) {
  const auto from = ColorOf(object);
  if (!from) return nullptr;
  return &tweens.Run(object, time,
                     [&object, from = *from, to](float share) { SetColor(object, Mix(from, to, share)); });
}

}  // namespace

void PavoTweenColor::TweenInit(bool reversed) {
  SetColor(Object(), End(colorRange, reversed));
}
engine::Tween* PavoTweenColor::TweenRun(bool reversed, float time) {
  return TweenToColor(Tweens(), Object(), End(colorRange, reversed), time);
}

void PavoTweenAlpha::TweenInit(bool reversed) {
  if (const auto now = ColorOf(Object())) SetColor(Object(), now->WithAlpha(Alpha(reversed)));
}
engine::Tween* PavoTweenAlpha::TweenRun(bool reversed, float time) {
  const auto now = ColorOf(Object());
  return now ? TweenToColor(Tweens(), Object(), now->WithAlpha(Alpha(reversed)), time) : nullptr;
}

void PavoTweenPosition::TweenInit(bool reversed) {
  const glm::vec3& at = End(positionRange, reversed);
  isLocal ? GetTransform().SetLocalPosition(at) : GetTransform().SetPosition(at);
}
engine::Tween* PavoTweenPosition::TweenRun(bool reversed, float time) {
  const glm::vec3& to = End(positionRange, reversed);
  return isLocal ? &Tweens().MoveLocal(Object(), to, time) : &Tweens().Move(Object(), to, time);
}

void PavoTweenAnchoredPosition::TweenInit(bool reversed) {
  if (auto* pane = Object().GetPane()) pane->SetAnchoredPosition(End(positionRange, reversed));
}
engine::Tween* PavoTweenAnchoredPosition::TweenRun(bool reversed, float time) {
  return Object().GetPane() ? &Tweens().MoveAnchored(Object(), End(positionRange, reversed), time) : nullptr;
}

void PavoTweenRotate::TweenInit(bool reversed) {
  const glm::vec3& angles = End(angleRange, reversed);
  isLocal ? GetTransform().SetLocalEuler(angles) : GetTransform().SetEuler(angles);
}
engine::Tween* PavoTweenRotate::TweenRun(bool reversed, float time) {
  const glm::vec3& to = End(angleRange, reversed);
  return isLocal ? &Tweens().TurnLocal(Object(), to, time) : &Tweens().Turn(Object(), to, time);
}

void PavoTweenScale::TweenInit(bool reversed) {
  GetTransform().SetLocalScale(End(scaleRange, reversed));
}
engine::Tween* PavoTweenScale::TweenRun(bool reversed, float time) {
  return &Tweens().Scale(Object(), End(scaleRange, reversed), time);
}

// ---------------------------------------------------------------- panels

std::vector<PavoTweenBase*> PavoTweenShowOrHide::Tweens() const {
  std::vector<PavoTweenBase*> tweens;
  for (const auto& component : Object().Components())
    if (auto* tween = dynamic_cast<PavoTweenBase*>(component.get()); tween && tween->IsEnabled())
      tweens.push_back(tween);
  return tweens;
}

void PavoTweenShowOrHide::Init() {
  if (std::exchange(m_IsInited, true)) return;
  for (PavoTweenBase* tween : Tweens()) {
    tween->TweenStop();  // it may have been switched on before this one was there
    tween->startAutomatically = false;
    tween->tweenWrapMode = WrapMode::ClampForever;
    tween->tweenTime = showTime;
    tween->Init(showedOnStart);
  }
  m_Status = showedOnStart ? Status::Showed : Status::Hided;
}

void PavoTweenShowOrHide::OnStart() {
  if (showAutomatically) Show();
}

void PavoTweenShowOrHide::ShowOrHide(bool show, EndAction endAction) {
  Init();
  const Status target = show ? Status::Showed : Status::Hided;
  if (m_Status == target) {
    if (endAction) endAction();
    return;
  }
  GetWorld().tweens.Cancel(Object());
  m_Status = show ? Status::Appear : Status::Disappear;
  const auto tweens = Tweens();
  const auto pending = std::make_shared<std::size_t>(tweens.size() + 1);  // one for this call itself
  const auto ended = [this, pending, target, endAction = std::move(endAction)] {
    if (--*pending > 0) return;
    m_Status = target;
    if (endAction) endAction();
  };
  for (PavoTweenBase* tween : tweens) {
    tween->m_StartByReversed = !show;
    tween->tweenWrapMode = WrapMode::ClampForever;
    tween->Tween(ended);
  }
  ended();
}

// ---------------------------------------------------------------- effects without an end

void RepeatingEffect::OnDisable() {
  StopRoutines();
  GetWorld().tweens.Cancel(Object());
}

Routine RepeatingEffect::Repeat(float delay, float seconds, std::function<void()> run) {
  GetWorld().tweens.Cancel(Object());
  co_await engine::Seconds{delay};
  for (;;) {
    run();
    co_await engine::Seconds{seconds};
    co_await engine::Seconds{seconds};
  }
}

Routine TweenAlpha::Play() {
  return Repeat(m_delaytime, m_time, [this] {
    SetColor(Object(), m_StartColor);
    TweenToColor(GetWorld().tweens, Object(), m_EndAlpha, m_time);
  });
}

Routine TweenScale::Play() {
  GetTransform().SetLocalScale(StartScale);
  return Repeat(m_delaytime, m_time, [this] {
    GetTransform().SetLocalScale(StartScale);
    GetWorld().tweens.Scale(Object(), EndScale, m_time);
  });
}

void TweenScale::OnDisable() {
  RepeatingEffect::OnDisable();
  GetTransform().SetLocalScale(StartScale);
}

void TweenPosition::Init(glm::vec3 newFrom, glm::vec3 newEnd, float time) {
  from = newFrom;
  end = newEnd;
  move_time = time;
}

Routine TweenPosition::Play() {
  auto& tweens = GetWorld().tweens;
  tweens.Cancel(Object());
  for (;;) {
    GetTransform().SetLocalPosition(from);
    tweens.MoveLocal(Object(), end, move_time).Easing(type);
    co_await engine::Seconds{move_time};
    if (m_bEnableBack) tweens.MoveLocal(Object(), from, move_time).Easing(type);
    co_await engine::Seconds{move_time};
  }
}

}  // namespace studio
