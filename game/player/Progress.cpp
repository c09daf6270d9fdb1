#include "game/player/Progress.h"

#include "engine/frame/World.h"
#include "engine/ui/Interface.h"

namespace game {
namespace {

int PercentOf(int cur, int max) {
  return max > 0 ? static_cast<int>(static_cast<float>(cur) / static_cast<float>(max) * 100) : 0;
}

}  // namespace

void ProgressBarControl::OnStart() {
  GameView::OnStart();
  ShowFullAnim(false);
}

int ProgressBarControl::GetProressPrecent() const {
  return PercentOf(recordStateModel->CurrentStar(), recordStateModel->MaxStar());
}

void ProgressBarControl::setProgressPrecent(int percent) {
  Write(recordStateModel->CurrentStar(), recordStateModel->MaxStar());
  StartRoutine(FillTo(percent));
}

void ProgressBarControl::setProgressPrecent(int cur, int max) {
  Write(cur, max);
  StartRoutine(FillTo(PercentOf(cur, max)));
}

void ProgressBarControl::updateStatus(int cur, int max) {
  Write(cur, max);
  updateImage(max > 0 ? static_cast<float>(cur) / static_cast<float>(max) : 0);
}

void ProgressBarControl::updateImage(float share) {
  ProgressImage->fill = share;
  mprecent = static_cast<int>(share * 100);
}

Routine ProgressBarControl::FillTo(int percent) {
  constexpr float seconds = 0.5f;
  auto& tweens = GetWorld().tweens;
  tweens.Cancel(Object());
  tweens.Change<float>(Object(), static_cast<float>(mprecent) / 100, static_cast<float>(percent) / 100, seconds,
                       [this](float share) { updateImage(share); });
  co_await engine::Seconds{seconds};
  mprecent = percent;
  progressBarSignal->Dispatch(percent);
}

void ProgressBarControl::ShowFullAnim(bool show) {
  if (fullEffect && (!show || mprecent >= 100)) fullEffect->SetActive(show);
}

// ---------------------------------------------------------------- above something in the scene

float ProgressBarControl::DistanceTo(const SceneObject& object) const {
  return std::abs(modelCamera->GetTransform().Position().z - object.transform.Position().z);
}

void ProgressBarControl::Follow(SceneObject& object) {
  flowTransform = object;
  distance = DistanceTo(object);
}

void ProgressBarControl::OnLateUpdate(float) {
  if (!flowTransform) return;
  const glm::vec3 there =
      GetWorld().interface->ToWorld(modelCamera->WorldToScreen(flowTransform->transform.Position()));
  const float nearness = distance / DistanceTo(*flowTransform);
  GetTransform().SetPosition(there + glm::vec3(offerset.x, offerset.y * nearness, offerset.z));
}

}  // namespace game
