// What the game's scenes have in common: their music, the report that they are ready, and the scene that comes next.
#pragma once

#include "game/Fwd.h"
#include "game/foundation/AudioData.h"
#include "studio/core/SceneBase.h"

namespace game {

using studio::PavoSceneID;
using studio::PavoUIButtonID;
using studio::PavoUINormalButton;

class GameGenericSceneBase : public studio::PavoGenericSceneBase {
 public:
  PavoSceneID nextSceneId = PavoSceneID::Map;
  FIELDS_AFTER(PavoGenericSceneBase, GameGenericSceneBase, nextSceneId)

 protected:
  void OnStart() override;
  void OnLoadingFinished() override;
  void PlayEnd() override;
  void OnButtonClickWithButtonId(PavoUINormalButton& button, PavoUIButtonID buttonID) override;
  virtual void EnterNextScene() { m_MainController->EnterScene(nextSceneId); }
  virtual void PlaySceneBgMusic();

  Inject<studio::PavoAudio> audio;

 private:
  Routine ReportReady();

  Inject<GameAudioData> audioData;
  Inject<framework::SoundManager> sound;
  Inject<studio::PavoSceneInitFinishSignal> m_SceneInitFinishSignal;
  Inject<studio::PavoRemovePopupSignal> removePopupSignal;
};

}  // namespace game
