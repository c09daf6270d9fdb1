#include "game/fashionshow/shows/ShowPopups.h"

#include "engine/frame/World.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/player/Makers.h"
#include "studio/core/Popup.h"

namespace game {

using framework::IModalMaskType;

class LevelUpPupup : public studio::PavoGenericPopupBase {
 public:
  Ref<engine::Text> levelText;
  Ref<SceneObject> itemParent;
  std::vector<Ref<SceneObject>> items;  // for one, two and three designs
  FIELDS_AFTER(PavoGenericPopupBase, LevelUpPupup, levelText, itemParent, items)

 protected:
  void OnStart() override {
    PavoGenericPopupBase::OnStart();
    levelText->text = std::to_string(recordStateModel->Level());
    const GameMakerData* house = makerDataMgr->GetMakerData(recordStateModel->Level());
    itemParent->SetActive(house);
    if (house) return ShowDesigns(house->m_diyDressData);
    constexpr float heightOfTheLevel = 264;
    Object().GetPane()->SetHeight(heightOfTheLevel);
  }

 private:
  void ShowDesigns(const std::vector<GameMakerDiyDressData>& designs) {
    for (std::size_t i = 0; i < items.size(); ++i) items[i]->SetActive(i + 1 == designs.size());
    if (designs.empty() || designs.size() > items.size()) return;
    const auto& cells = items[designs.size() - 1]->Children();
    for (std::size_t i = 0; i < designs.size(); ++i)
      cells.at(i)->At("Icon")->Get<engine::Picture>()->sprite =
          GetWorld().assets->Load<engine::Sprite>(designs[i].GetDressIcon());
  }

  Inject<GameMakerDataMgr> makerDataMgr;
  Inject<GameRecordStateModel> recordStateModel;
};

class LostDesignPopup : public studio::PavoGenericPopupBase {
 public:
  std::function<void()> m_onCheckButtonClick;

 protected:
  void OnButtonClickWithButtonName(const std::string& buttonName) override {
    if (buttonName == "Check" && m_onCheckButtonClick) m_onCheckButtonClick();
  }
};

void OpenLevelUp(studio::PavoMainController& controller) {
  controller.ShowPopup("LevelUpPopup", IModalMaskType::Masked, studio::PavoAudioID::Popup_Open);
}

void OpenLostDesign(studio::PavoMainController& controller, std::function<void()> replace) {
  auto* popup =
      controller.ShowPopup<LostDesignPopup>("LostDesignPopup", IModalMaskType::Masked, studio::PavoAudioID::Popup_Open);
  if (popup) popup->m_onCheckButtonClick = std::move(replace);
}

void AddShowPopups(World& world) {
  world.types.Add<LevelUpPupup, LostDesignPopup>();
}

}  // namespace game
