#include "game/map/MapScene.h"

#include <charconv>

#include "game/shell/Settings.h"

namespace game {

// The cover would only lead here again.
void MapSceneManager::OnBackButtonClick() {
  if (BackSceneID != PavoSceneID::CoverPage) GameGenericSceneBase::OnBackButtonClick();
}

// Houses go by the level at which they open.
void MapSceneManager::OnButtonClickWithButtonName(PavoUINormalButton&, const std::string& buttonName) {
  if (buttonName == "Settings") return OpenSettings(*m_MainController);
  int level = 0;
  std::from_chars(buttonName.data(), buttonName.data() + buttonName.size(), level);
  if (level > 0) TellWhenItOpens(level);
}

void MapSceneManager::TellWhenItOpens(int level) {
  dialogs->Show({.title = texts->Get("txt_building_level_title"),
                 .message = texts->Format("txt_popus_content", level),
                 .buttons = {{texts->Get("txt_common_ok")}}},
                true, true, false);
}

}  // namespace game
