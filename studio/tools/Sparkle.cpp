/*
 * Two effects on models: sparks that sit on the vertices of a skinned mesh, and a fade that lets a
 * model appear or vanish. The sparks are driven from the late update, which counts down the
 * timers, adds bursts and puts living sparks back on their vertices. The fade runs on tweens
 * instead: opening and closing share one routine, which prepares the materials, drives their
 * cutoff from one end to the other and moves a particle object alongside.
 */
#include "studio/tools/Sparkle.h"

#include <SDL_keycode.h>

#include "engine/draw/Scenery.h"
#include "engine/frame/World.h"
#include "engine/input/Input.h"
#include "studio/core/Load.h"

namespace studio {

using engine::Particle;
using engine::SolidRenderer;

// ---------------------------------------------------------------- sparks that stay where they are

PavoSkinnedMeshEffect* PavoSkinnedMeshEffect::Create(SolidRenderer& renderer) {
  auto* effect = PavoLoad::Instantiate<PavoSkinnedMeshEffect>(renderer.GetWorld(), "Pavo_SkinnedMesh_Effect",
                                                              &renderer.Object(), engine::Stay::Local);
  if (effect) effect->SetSkinnedRenderer(renderer);
  return effect;
}

// Keeps a renderer that was set before and otherwise takes one from above in the hierarchy, so the
// effect also works when placed by hand below a garment.
void PavoSkinnedMeshEffect::OnStart() {
  GameView::OnStart();
  if (!m_SkinnedRenderer) m_SkinnedRenderer = Object().FindAbove<SolidRenderer>();
  sparks_ = Object().GetOrAdd<engine::ParticleSystem>();
  mLoopInterval = Pick(loopInterval);
  mEmitDuration = Pick(emitDuration);
}

void PavoSkinnedMeshEffect::OnLateUpdate(float seconds) {
  if (!m_SkinnedRenderer) return;
  mEmitDuration -= seconds;
  // The interval runs down only while the emission lasts, and it begins at 0, so the first burst
  // does not wait.
  if (mEmitDuration > 0 && (mEmitInterval -= seconds) <= 0) {
    Emit();
    mEmitInterval = Pick(emitInterval);
  }
  // The pause between loops counts only once no spark is alive. By default a spark lives at least
  // 2 seconds and bursts are at most 1 apart, so the gap between two bursts does not pass for the
  // end.
  if (sparks_->IsAlive()) return Follow();
  if (!isLooped) return Object().Destroy();
  if ((mLoopInterval -= seconds) > 0) return;
  mLoopInterval = Pick(loopInterval);
  mEmitDuration = Pick(emitDuration);
}

void PavoSkinnedMeshEffect::Emit() {
  const auto vertices = static_cast<int>(m_SkinnedRenderer->Vertices().size());
  const int wanted = static_cast<int>(Pick(emitCountRatio) * static_cast<float>(vertices));
  // At a ratio of .02, 2000 vertices give 40 sparks, 20000 give 400, cut to 100 by default, and 10
  // give 0, raised to 1.
  for (int count = std::clamp(wanted, 1, std::max(maxEmitCount, 1)); vertices > 0 && count > 0; --count)
    sparks_->Particles().push_back({.size = Pick(particleSize),
                                    .angle = random_->Float(-180, 180),
                                    .life = Pick(particleLifetime),
                                    .kind = random_->Integer(0, vertices)});
}

void PavoSkinnedMeshEffect::Follow() {
  const auto& vertices = m_SkinnedRenderer->Vertices();
  // The object has to move first, because the local positions below are measured from where it
  // then stands.
  GetTransform().SetPosition(m_SkinnedRenderer->WorldBounds().Center());
  for (Particle& spark : sparks_->Particles())
    if (const auto vertex = static_cast<std::size_t>(spark.kind); vertex < vertices.size())
      spark.at = GetTransform().ToLocal(vertices[vertex].Position());
}

// ---------------------------------------------------------------- models that come and go

void PavoShowModelFadeView::OnStart() {
  if (lightObj) lightObj->SetActive(false);
}

void PavoShowModelFadeView::OnUpdate(float) {
  if (!obeysKeys) return;
  if (GetWorld().machine.input->IsPressed(SDLK_w)) Open();
  if (GetWorld().machine.input->IsPressed(SDLK_x)) Close();
}

void PavoShowModelFadeView::Open() {
  effectShowed = false;
  Fade(true);
  // An empty tween serves as a timer: the light comes on after one second, which is as long as the
  // fade takes.
  if (lightObj)
    GetWorld().tweens.Run(Object(), 0, [](float) {}).Delay(1).Then([light = lightObj] { light->SetActive(true); });
}

void PavoShowModelFadeView::Close() {
  Fade(false);
}

void PavoShowModelFadeView::Fade(bool isOpening) {
  constexpr float seconds = 1;
  const SceneObject& model = modelObj ? *modelObj : Object();
  std::vector<std::shared_ptr<engine::Material>> materials;
  // Starts inside out, so that the first bounds replace both ends. It grows to the lowest and
  // highest point of all renderers together, and one edge runs over the whole model.
  glm::vec4 span(1e9f, -1e9f, 0, 0);
  for (SolidRenderer* renderer : model.FindAll<SolidRenderer>()) {
    for (const auto& material : renderer->OwnMaterials())
      if (material) materials.push_back(material);
    const engine::Bounds bounds = renderer->WorldBounds();
    span = {std::min(span.x, bounds.low.y), std::max(span.y, bounds.high.y), 0, 0};
  }
  for (auto* shadow : model.FindAll<engine::BlobShadow>()) shadow->SetEnabled(isOpening);
  for (const auto& material : materials) {
    material->EnableKeyword("FADE");
    // The cutoff runs the same way for opening and closing, so this flag tells them apart:
    // forward, it is 1 to open and 0 to close; backward, the reverse.
    material->SetFloat("_Revert", isOpening == isForwardDirection ? 1 : 0);
    material->SetVector("_FadeSpan", span);
  }
  const float from = isForwardDirection ? 0 : 1;
  engine::Tweens& tweens = GetWorld().tweens;
  // Without this, a fade still under way would write the same cutoff as the new one.
  tweens.Cancel(fading_);
  const auto show = [materials](const float& cutoff) {
    for (const auto& material : materials) material->SetFloat("_Cutoff", cutoff);
  };
  show(from);
  fading_ = tweens.Change<float>(Object(), from, 1 - from, seconds, show).Then([this, materials, isOpening] {
    for (const auto& material : materials)
      if (isOpening) material->DisableKeyword("FADE");
    effectShowed = true;
  });
  if (!effectObj) return;
  effectObj->transform.SetLocalPosition(isForwardDirection ? initParticlePos : targetParticlePos);
  tweens.MoveLocal(*effectObj, isForwardDirection ? targetParticlePos : initParticlePos, seconds);
  for (auto* sparks : effectObj->FindAll<engine::ParticleSystem>()) sparks->Play();
}

}  // namespace studio
