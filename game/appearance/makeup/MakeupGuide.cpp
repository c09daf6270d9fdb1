#include "game/appearance/makeup/MakeupGuide.h"

#include "engine/frame/World.h"
#include "studio/core/Load.h"

namespace game {

void MakeupGuideControl::Begin(PavoRoleEntity& role) {
  marks_ = studio::PavoLoad::Instantiate(GetWorld(), "styling/FaceMarks", role.GetBone(studio::PavoRoleBoneID::Head),
                                         engine::Stay::Local);
}

void MakeupGuideControl::End() {
  Stop();
  if (marks_) marks_->Destroy();
}

void MakeupGuideControl::PlayPosGuide(const char* mark) {
  Stop();
  m_GuideTarget = marks_ ? marks_->At(mark) : nullptr;
  if (m_GuideTarget) blinking_ = StartRoutine(Blink());
}

void MakeupGuideControl::Stop() {
  blinking_.Stop();
  if (m_GuideTarget) m_GuideTarget->SetActive(false);
}

Routine MakeupGuideControl::Blink() {
  for (int i = 0; i < 6 && m_GuideTarget; ++i) {
    m_GuideTarget->SetActive(i % 2 == 0);
    co_await engine::Seconds{.35f};
  }
}

std::optional<glm::vec3> MakeupGuideControl::Place(const char* mark) const {
  const SceneObject* found = marks_ ? marks_->At(mark) : nullptr;
  return found ? std::optional(found->transform.Position()) : std::nullopt;
}

std::optional<glm::vec3> MakeupGuideControl::Touch(const engine::Ray& ray, std::string_view zone) const {
  if (!marks_) return {};
  for (auto* place : marks_->FindAll<engine::SphereCollider>())
    if (const auto hit = place->Cast(ray); hit && place->Object().Name().starts_with(zone)) return hit->point;
  return {};
}

}  // namespace game
