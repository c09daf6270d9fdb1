// The street with the player's studio and the makers' houses, from which everything else is reached.
#pragma once

#include "engine/object/Template.h"
#include "framework/scene/GeneralDialog.h"
#include "game/foundation/SceneBase.h"
#include "studio/core/Localization.h"

namespace game {

class MapSceneManager : public GameGenericSceneBase {
 public:
  FIELDS_AFTER(GameGenericSceneBase, MapSceneManager)

 protected:
  void OnBackButtonClick() override;
  void OnButtonClickWithButtonName(PavoUINormalButton& button, const std::string& buttonName) override;

 private:
  void TellWhenItOpens(int level);

  Inject<framework::IGeneralDialogService> dialogs;
  Inject<studio::PavoLocalization> texts;
};

}  // namespace game
