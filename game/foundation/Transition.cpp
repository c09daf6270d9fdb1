#include "game/foundation/Transition.h"

#include "engine/frame/World.h"

namespace game {
namespace {

constexpr float length = 1, slide = 0.3f;  // seconds

}  // namespace

float GameSceneTransiotion::Width() const {
  return m_BG->GetPane()->Size().x;
}

// The cloth's way, counted in its own widths: 1 is to the right of the screen, -1 to the left.
void GameSceneTransiotion::Draw(float from, float to) {
  m_BG->GetPane()->SetAnchoredPosition({from * Width(), 0});
  GetWorld().tweens.MoveAnchored(*m_BG, {to * Width(), 0}, slide).Easing(engine::Ease::SineInOut);
  audio_->PlaySound("extra/fabric_slide", false);
}

void GameSceneTransiotion::Show(float share) {
  m_FillImage->Set(share);
  m_LoadingText->text = fmt::format("{}%", static_cast<int>(share * 100));
}

void GameSceneTransiotion::Fill(float to, float seconds) {
  GetWorld().tweens.Change<float>(Object(), m_FillImage->Value(), to, seconds, [this](float share) { Show(share); });
}

// What the bar has left fills with the scene.
void GameSceneTransiotion::ShowProgress(float share) {
  Show(m_LoadingFontValue + (1 - m_LoadingFontValue) * share);
}

Routine GameSceneTransiotion::TransitionInAsync() {
  Show(0);
  Draw(1, 0);
  Fill(m_LoadingFontValue, length);
  co_await engine::Seconds{length};
}

Routine GameSceneTransiotion::TransitionOutAsync(engine::Running scene) {
  Fill(1, length - slide);
  co_await engine::Seconds{length - slide};
  co_await scene;
  Draw(0, -1);
  co_await engine::Seconds{slide};
}

}  // namespace game
