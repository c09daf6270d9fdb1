#include "studio/ui/GuideHand.h"

#include "engine/frame/World.h"
#include "studio/core/Load.h"

namespace studio {

using engine::Seconds;

PZGuideDrag* PZGuideDrag::Instance(const World& world) {
  return world.Find<PZGuideDrag>(engine::Search::All);
}

PZGuideDrag& PZGuideDrag::Create(SceneObject& parent) {
  World& world = parent.GetWorld();
  if (PZGuideDrag* known = Instance(world)) return *known;
  return PavoLoad::InstantiateOrCreate<PZGuideDrag>(world, "Prefab/HandDragTipManage", &parent, engine::Stay::Local);
}

void PZGuideDrag::Play(glm::vec3 startPos, glm::vec3 endPos, bool loop) {
  Stop();
  Object().SetActive(true);
  GetTransform().SetPosition(startPos);
  StartRoutine(Show(startPos, endPos, loop));
}

void PZGuideDrag::Stop() {
  GetWorld().tweens.Cancel(Object());
  Object().SetActive(false);
}

Routine PZGuideDrag::Show(glm::vec3 from, glm::vec3 to, bool loop) {
  co_await Seconds{0.1f};
  for (int round = 0; loop || round < FingerMaxNum; ++round) {
    GetTransform().SetPosition(from);
    if (m_HandeImage) m_HandeImage->SetEnabled(true);
    for (const auto& sprite : m_SpriteList) {
      if (m_HandeImage) m_HandeImage->sprite = sprite;
      co_await Seconds{0.1f};
    }
    co_await Seconds{0.3f};
    GetWorld().tweens.Move(Object(), to, 0.8f);
    co_await Seconds{1.3f};
    if (m_HandeImage) m_HandeImage->SetEnabled(false);
    co_await Seconds{0.3f};
  }
  Object().SetActive(false);
}

}  // namespace studio
