// Movements that screens are given in content: a component for each thing that changes, from a value to another one. A
// PavoTweenShowOrHide beside them lets them show and hide a panel together: From is the hidden state, To the shown one.
//
//   "components": {"PavoTweenAnchoredPosition": {"positionRange": {"From": [0, -300, 0], "To": [0, 0, 0]}},
//                  "PavoTweenShowOrHide": {}}
//
//   panel->Get<PavoTweenShowOrHide>()->Show();
#pragma once

#include <algorithm>

#include "engine/animate/Clip.h"
#include "engine/frame/Tween.h"
#include "engine/object/Component.h"
#include "studio/Fwd.h"
#include "studio/core/Values.h"

namespace studio {

using EndAction = std::function<void()>;

class PavoTweenBase : public engine::Component {
 public:
  bool m_StartByReversed = false;  // begins at To and runs to From
  bool startAutomatically = true;  // whenever it is switched on
  bool ignoreTimeScale = true;
  float tweenTime = 0.3f;
  engine::Ease tweenEaseType = engine::Ease::QuadInOut;
  engine::WrapMode tweenWrapMode = engine::WrapMode::PingPong;
  int m_TweenLoopCount = -1;  // ways still to go; below 0 there is no end
  FIELDS(PavoTweenBase, m_StartByReversed, startAutomatically, ignoreTimeScale, tweenTime, tweenEaseType, tweenWrapMode,
         m_TweenLoopCount)

  void Init(bool reversed);  // puts it at that end at once
  bool Tween(EndAction endAction = {});
  void TweenStop();
  bool TweenLoop(bool reversed, int loopCount, bool pingPong, EndAction endAction = {});
  bool TweenOnce(bool reversed, bool reset, EndAction endAction = {});  // reset: and jumps back to its start

 protected:
  virtual void TweenInit(bool reversed) = 0;
  virtual engine::Tween* TweenRun(bool reversed, float time) = 0;  // null when there is nothing to move
  template <class T>
  static const T& End(const PavoRange<T>& range, bool reversed) {
    return reversed ? range.To : range.From;
  }
  engine::Tweens& Tweens() const;

  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override { TweenStop(); }

 private:
  void OnTweenEnded(const EndAction& endAction);
  bool m_IsInited = false;
  engine::TweenId m_LastTweenId = 0;
};

// Of a picture or text on the object, else of the material of what is drawn there.
class PavoTweenColor : public PavoTweenBase {
 public:
  PavoColorRange colorRange{engine::Color{0, 0, 0, 0}, engine::Color{}};
  FIELDS_AFTER(PavoTweenBase, PavoTweenColor, colorRange)

 protected:
  void TweenInit(bool reversed) override;
  engine::Tween* TweenRun(bool reversed, float time) override;
};
class PavoTweenAlpha : public PavoTweenBase {
 public:
  PavoFloatRange alphaRange{0, 1};
  FIELDS_AFTER(PavoTweenBase, PavoTweenAlpha, alphaRange)

 protected:
  float Alpha(bool reversed) const { return std::clamp(End(alphaRange, reversed), 0.f, 1.f); }
  void TweenInit(bool reversed) override;
  engine::Tween* TweenRun(bool reversed, float time) override;
};

class PavoTweenPosition : public PavoTweenBase {
 public:
  PavoVector3Range positionRange{glm::vec3(0), glm::vec3(1)};
  bool isLocal = true;
  FIELDS_AFTER(PavoTweenBase, PavoTweenPosition, positionRange, isLocal)

 protected:
  void TweenInit(bool reversed) override;
  engine::Tween* TweenRun(bool reversed, float time) override;
};
class PavoTweenAnchoredPosition : public PavoTweenBase {
 public:
  PavoVector3Range positionRange{glm::vec3(0), glm::vec3(1)};
  FIELDS_AFTER(PavoTweenBase, PavoTweenAnchoredPosition, positionRange)

 protected:
  void TweenInit(bool reversed) override;
  engine::Tween* TweenRun(bool reversed, float time) override;
};
class PavoTweenRotate : public PavoTweenBase {
 public:
  PavoVector3Range angleRange{glm::vec3(0), glm::vec3(1)};
  bool isLocal = true;
  FIELDS_AFTER(PavoTweenBase, PavoTweenRotate, angleRange, isLocal)

 protected:
  void TweenInit(bool reversed) override;
  engine::Tween* TweenRun(bool reversed, float time) override;
};
class PavoTweenScale : public PavoTweenBase {
 public:
  PavoVector3Range scaleRange{glm::vec3(1), glm::vec3(1.1f)};
  FIELDS_AFTER(PavoTweenBase, PavoTweenScale, scaleRange)

 protected:
  void TweenInit(bool reversed) override;
  engine::Tween* TweenRun(bool reversed, float time) override;
};

class PavoTweenShowOrHide : public engine::Component {
 public:
  enum class Status { Hided, Appear, Showed, Disappear };

  bool showedOnStart = false, showAutomatically = false;
  float showTime = 0.3f;  // for all its tweens
  FIELDS(PavoTweenShowOrHide, showedOnStart, showAutomatically, showTime)

  void Show(EndAction endAction = {}) { ShowOrHide(true, std::move(endAction)); }
  void Hide(EndAction endAction = {}) { ShowOrHide(false, std::move(endAction)); }
  // Asked in the midst of the other way it turns round; what that call wanted done at its end is dropped.
  void ShowOrHide(bool show, EndAction endAction = {});
  bool IsShowed() const { return m_Status == Status::Showed; }
  bool IsHided() const { return m_Status == Status::Hided; }

 protected:
  void OnCreate() override { Init(); }
  void OnStart() override;

 private:
  void Init();
  std::vector<PavoTweenBase*> Tweens() const;

  Status m_Status = Status::Hided;
  bool m_IsInited = false;
};

// Effects that go on for as long as their object is there: the way, a rest of the same length, and again.
class RepeatingEffect : public engine::Component {
 protected:
  void OnEnable() override { StartRoutine(Play()); }
  void OnDisable() override;
  virtual Routine Play() = 0;
  Routine Repeat(float delay, float seconds, std::function<void()> run);
};
class TweenAlpha : public RepeatingEffect {
 public:
  engine::Color m_StartColor, m_EndAlpha{1, 1, 1, 0};
  float m_time = 0.5f, m_delaytime = 0;
  FIELDS(TweenAlpha, m_StartColor, m_EndAlpha, m_time, m_delaytime)

 private:
  Routine Play() override;
};
class TweenScale : public RepeatingEffect {
 public:
  glm::vec3 StartScale{1}, EndScale{1};
  float m_time = 0.5f, m_delaytime = 0;
  FIELDS(TweenScale, StartScale, EndScale, m_time, m_delaytime)

 private:
  Routine Play() override;
  void OnDisable() override;
};
class TweenPosition : public RepeatingEffect {
 public:
  glm::vec3 from{0}, end{0};
  float move_time = 0.5f;
  bool m_bEnableBack = true;
  engine::Ease type = engine::Ease::Linear;
  FIELDS(TweenPosition, from, end, move_time, m_bEnableBack, type)

  void Init(glm::vec3 newFrom, glm::vec3 newEnd, float time);

 private:
  Routine Play() override;
};

}  // namespace studio
