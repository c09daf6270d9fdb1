// Before the mirror: the heroine's skin, face and hair, and her name. Each tap is saved at once.
#pragma once

#include "game/appearance/ShapingNamePopup.h"
#include "game/appearance/StylingScene.h"
#include "game/looks/Portraits.h"

namespace game {

// Shows her as she looks now.
class GameShapingRoleButton : public studio::PavoUINormalButton {
 public:
  Ref<engine::Picture> m_RoleButton;
  FIELDS_AFTER(PavoUINormalButton, GameShapingRoleButton, m_RoleButton)

  void SetAvatarImage();

 private:
  Inject<ChallengCharacterImageGraber> portraits_;
};

class ShapingSceneManager : public StylingSceneBase {
 public:
  Ref<studio::ItemList> m_hairColorControl;  // there while she chooses hair
  Ref<engine::Text> m_NameText;
  Ref<GameShapingRoleButton> avatar;
  FIELDS_AFTER(StylingSceneBase, ShapingSceneManager, m_hairColorControl, m_NameText, avatar)

 protected:
  void AddListeners() override;
  void initCharacter() override;
  void initUI() override;
  void PlayEnd() override;
  void OnBackButtonClick() override;
  void OnButtonClickWithButtonName(PavoUINormalButton& button, const std::string& buttonName) override;

 private:
  struct Category;
  static const Category categories[];
  const Category& Current() const;

  void OpenTab() override;
  void FillItems() override;
  void ShowItem(ItemCell& cell);
  void Tap(ItemCell& cell);
  void FillColours();
  void DyeIcons() const;
  Routine ShowAvatar();

  Inject<HairColorConfig> hairColors_;
  Inject<ShapingNameChangeSignal> shapingNameChangeSignal;
  std::shared_ptr<engine::Material> dye_;  // of hair in the list: it has the colour of hers
  engine::Running filming_;
  Connection taps_, colourTaps_, names_;
};

}  // namespace game
