// The loading panel: a length of cloth that is drawn over the screen, with a bar that fills while the scenes change,
// and drawn away again.
#pragma once

#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/Fwd.h"
#include "studio/core/SceneSwitch.h"

namespace game {

class GameSceneTransiotion : public studio::PavoSceneTransitionBase {
 public:
  Ref<SceneObject> m_BG;  // the cloth
  Ref<engine::Slider> m_FillImage;
  Ref<engine::Text> m_LoadingText;
  float m_LoadingFontValue = 0.85f;  // how full the bar is when the new scene is there
  FIELDS(GameSceneTransiotion, m_BG, m_FillImage, m_LoadingText, m_LoadingFontValue)

  Routine TransitionInAsync() override;
  Routine TransitionOutAsync(engine::Running scene) override;
  void ShowProgress(float share) override;

 private:
  void Show(float share);
  void Fill(float to, float seconds);
  void Draw(float from, float to);
  float Width() const;

  Inject<studio::PavoAudio> audio_;
};

}  // namespace game
