#include "game/films/IntroScene.h"

#include "engine/frame/World.h"
#include "engine/ui/UiTweens.h"

namespace game {

void GameIntroSceneManager::initScene() {
  GameGenericSceneBase::initScene();
  m_CanvasGroup->alpha = 0;
  m_CanvasGroup->Object().SetActive(false);
}

void GameIntroSceneManager::OnLoadingFinished() {
  GameGenericSceneBase::OnLoadingFinished();
  StartRoutine(PlayIntro());
}

Routine GameIntroSceneManager::PlayIntro() {
  co_await m_InTroUI->Play();
  m_CanvasGroup->Object().SetActive(true);
  engine::Fade(*m_CanvasGroup, 1, .5f);
  co_await engine::Seconds{2};
  engine::Fade(*m_CanvasGroup->Object().At("Text2")->Get<engine::Text>(), 0, .5f);
  co_await engine::Seconds{.5f};
  if (FTUEStep& step = recordStateModel->FTUEData().m_CurFTUEStep; step == FTUEStep::Intro) {
    step = FTUEStep::Map_Ribbon;
    recordStateModel->SaveState();
  }
  EnterNextScene();
}

}  // namespace game
