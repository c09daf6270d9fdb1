// What moves by itself as soon as it is there: blinking, spinning, pictures in turn.
#pragma once

#include "engine/animate/Clip.h"
#include "engine/frame/Ease.h"
#include "engine/ui/Picture.h"
#include "studio/Fwd.h"

namespace studio {

// Shows and hides its target in turn.
class UIAutoActive : public Component {
 public:
  float timeDuration = 1, delayTime = 0;
  Ref<SceneObject> targetAnimObj;
  FIELDS(UIAutoActive, timeDuration, delayTime, targetAnimObj)

  void ShowEffect(bool pShow);  // it stays there; false hides it and lets it go on

 protected:
  void OnStart() override;
  void OnUpdate(float) override;

 private:
  double timeRecord = 0;
  bool stopEffect = false;
};

class UIAutoRotate : public Component {
 public:
  Ref<SceneObject> targetAnimObj;
  glm::vec3 rotateAxis{0, 1, 0};
  float rotateSpeed = 60;  // degrees a second
  FIELDS(UIAutoRotate, targetAnimObj, rotateAxis, rotateSpeed)

  void ShowEffect(bool pShow) { stopEffect = pShow; }  // true lets it rest

 protected:
  void OnUpdate(float seconds) override;

 private:
  bool stopEffect = false;
};

// Spins about its own axes; when all three are set, about z alone.
class PZRotate : public Component {
 public:
  float speed = 2;  // degrees a second
  bool m_Rotate_X = false, m_Rotate_Y = false, m_Rotate_Z = false;
  FIELDS(PZRotate, speed, m_Rotate_X, m_Rotate_Y, m_Rotate_Z)

 protected:
  void OnUpdate(float seconds) override;
};

// Moves, turns and scales from where it is, or from a start, to an end.
class UIAutoTransform : public Component {
 public:
  struct Way {
    bool change = false, isLocal = true, forceStart = false;
    glm::vec3 start{0}, end{0};
    float time = 1;
    engine::Ease tweenType = engine::Ease::Linear;
    engine::WrapMode loopType = engine::WrapMode::Loop;  // Once, Loop or PingPong
    FIELDS(Way, change, isLocal, forceStart, start, end, time, tweenType, loopType)
  };
  Ref<SceneObject> tweenTarget;  // its own object, if not said
  Way pos, eulr, scale;
  FIELDS(UIAutoTransform, tweenTarget, pos, eulr, scale)

 protected:
  void OnStart() override;
};

// One picture after the other, for as long as it is there.
class SpriteAnimation : public Component {
 public:
  std::vector<std::shared_ptr<engine::Sprite>> m_Sprites;
  float timeDuration = 0.1f;
  int StartFarme = 0;
  FIELDS(SpriteAnimation, m_Sprites, timeDuration, StartFarme)

 protected:
  void OnEnable() override { StartRoutine(Play()); }
  void OnDisable() override { StopRoutines(); }

 private:
  Routine Play();
};

// The same with numbered pictures: "fire_" with initIndex 0 and maxIndex 4 shows fire_001 to fire_005.
class SpriteChangeAnimation : public Component {
 public:
  std::string mPrefix;
  int initIndex = 0, maxIndex = 0, framesPerSecond = 0;
  bool mSnap = true;  // the picture takes the size of each
  FIELDS(SpriteChangeAnimation, mPrefix, initIndex, maxIndex, framesPerSecond, mSnap)

 protected:
  void OnEnable() override;
  void OnUpdate(float seconds) override;

 private:
  void Show() const;
  std::vector<std::shared_ptr<engine::Sprite>> mList;
  std::size_t mIndex = 0;
  float mDelta = 0;
};

// Goes after some seconds.
class ParticleDestroy : public Component {
 public:
  int time = 1;
  FIELDS(ParticleDestroy, time)

 protected:
  void OnStart() override { StartRoutine(Leave()); }

 private:
  Routine Leave();
};

// Goes with the last of its particles.
class ParticleAutoDestory : public Component {
 protected:
  void OnStart() override;
};
class GameParticleItemView : public ParticleAutoDestory {};

// Goes when content says so: "pressed": "Note:KillPopup".
class DestroySelf : public Component {
 public:
  OPERATIONS(DestroySelf, KillPopup)
  void KillPopup() { Object().Destroy(); }
};

// Stays where another thing is, before or behind it.
class GameStarMoveView : public Component {
 public:
  Ref<SceneObject> targetTrans;
  FIELDS(GameStarMoveView, targetTrans)

 protected:
  void OnUpdate(float) override;
};

// Plays the hint "hint_ani" of the animator beside it, every five seconds.
class RotateGuide : public Component {
 protected:
  void OnEnable() override { StartRoutine(Hint()); }
  void OnDisable() override { StopRoutines(); }

 private:
  Routine Hint();
};

// Drifts to the side, and begins anew at the other end.
class SceneObjMoveControl : public Component {
 public:
  int speed = 30;  // units a second
  FIELDS(SceneObjMoveControl, speed)

 protected:
  void OnUpdate(float seconds) override;
};

}  // namespace studio
