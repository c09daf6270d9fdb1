#include "game/foundation/SceneBase.h"

namespace game {

void GameGenericSceneBase::OnStart() {
  m_SceneInitFinishSignal->Dispatch(false);
  PavoGenericSceneBase::OnStart();
  StartRoutine(ReportReady());
}

Routine GameGenericSceneBase::ReportReady() {
  co_await engine::EndOfFrame{};
  co_await engine::Seconds{0.3f};
  m_SceneInitFinishSignal->Dispatch(true);
}

void GameGenericSceneBase::OnLoadingFinished() {
  PavoGenericSceneBase::OnLoadingFinished();
  PlaySceneBgMusic();
}

// A track that two scenes share plays on from one to the other.
void GameGenericSceneBase::PlaySceneBgMusic() {
  const std::string track = audioData->GetAudioName(audioData->GetSceneBgMusicID(SceneID()));
  if (!sound->IsClipPlaying("Sounds/" + track, studio::SoundLayer::Music)) audio->PlayBgMusic(track);
}

void GameGenericSceneBase::PlayEnd() {
  PavoGenericSceneBase::PlayEnd();
  removePopupSignal->Dispatch();
}

void GameGenericSceneBase::OnButtonClickWithButtonId(PavoUINormalButton& button, PavoUIButtonID buttonID) {
  if (buttonID == PavoUIButtonID::Common_Complete) return EnterNextScene();
  PavoGenericSceneBase::OnButtonClickWithButtonId(button, buttonID);
}

}  // namespace game
