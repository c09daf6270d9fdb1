#include "game/shell/CoverScene.h"

#include "game/shell/Settings.h"

namespace game {

void GameCoverSceneManage::OnStart() {
  GameGenericSceneBase::OnStart();
  if (m_IsSkipStory && !globalRecord->FirstTimeFlowOver()) globalRecord->SetFirstTimeFlowOver(true);
}

void GameCoverSceneManage::OnButtonClickWithButtonName(PavoUINormalButton&, const std::string& buttonName) {
  if (buttonName == "Play") EnterNextScene();
  if (buttonName == "Settings") OpenSettings(*m_MainController);
}

}  // namespace game
