// Light on things and people: sparks that stay on a moving surface, and models that come and go.
#pragma once

#include "engine/draw/ParticleSystem.h"
#include "engine/draw/SolidRenderer.h"
#include "engine/frame/Tween.h"
#include "framework/kernel/Views.h"
#include "studio/Fwd.h"

namespace studio {

// Bursts of sparks all over a garment or a person. How they look and how they grow over their life is up to the
// particle system beside it.
class PavoSkinnedMeshEffect : public framework::GameView {
 public:
  bool isLooped = false;                                                     // else its object goes with the last spark
  engine::Span loopInterval{7, 14}, emitDuration{2, 3}, emitInterval{0, 1};  // seconds
  engine::Span emitCountRatio{.01f, .025f};                                  // of the vertices, each time
  engine::Span particleLifetime{2, 5}, particleSize{.1f, .6f};
  int maxEmitCount = 100;
  FIELDS(PavoSkinnedMeshEffect, isLooped, loopInterval, emitDuration, emitInterval, emitCountRatio, particleLifetime,
         particleSize, maxEmitCount)

  static PavoSkinnedMeshEffect* Create(engine::SolidRenderer& renderer);  // null without its template
  void SetSkinnedRenderer(engine::SolidRenderer& renderer) { m_SkinnedRenderer = renderer; }

 protected:
  void OnStart() override;
  void OnLateUpdate(float seconds) override;

 private:
  float Pick(const engine::Span& span) { return random_->Float(span.from, span.to); }
  void Emit();
  void Follow();

  Inject<engine::Random> random_;
  Ref<engine::SolidRenderer> m_SkinnedRenderer;
  Ref<engine::ParticleSystem> sparks_;  // the kind of each is the vertex that it sits on
  float mLoopInterval = 0, mEmitDuration = 0, mEmitInterval = 0;
};

// Lets all that its model wears appear or vanish within a second, from the feet up or from the head down, while sparks
// run along with the edge.
class PavoShowModelFadeView : public Component {
 public:
  Ref<SceneObject> modelObj;  // its own object, if not said
  Ref<SceneObject> effectObj, lightObj;
  glm::vec3 initParticlePos{0}, targetParticlePos{0, 1.7f, 0};
  bool isForwardDirection = true;
  bool obeysKeys = false;  // W opens and X closes: for developers
  FIELDS(PavoShowModelFadeView, modelObj, effectObj, lightObj, initParticlePos, targetParticlePos, isForwardDirection,
         obeysKeys)
  OPERATIONS(PavoShowModelFadeView, Open, Close)

  void Open();
  void Close();
  bool EffectShowFinished() const { return effectShowed; }

 protected:
  void OnStart() override;
  void OnUpdate(float seconds) override;

 private:
  void Fade(bool isOpening);

  bool effectShowed = true;
  engine::TweenId fading_ = 0;
};

}  // namespace studio
