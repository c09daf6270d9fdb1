// What Imani wears in the opening: first a dress and shoes of the shops, later one of two designs.
#pragma once

#include "game/foundation/Signals.h"
#include "game/looks/ShapingRoleData.h"
#include "studio/design/CustomizedControl.h"
#include "studio/ui/ItemList.h"

namespace game {

class FtueStageOneChangeDress : public framework::GameView {
 public:
  Ref<SceneObject> place;             // where she tries things on
  Ref<SceneObject> m_dressUIParent;   // her wardrobe
  Ref<studio::ItemList> tabs, items;  // in it
  Ref<SceneObject> m_selectDressPop;  // the two designs
  Ref<engine::Picture> m_selectButtonBg;
  FIELDS(FtueStageOneChangeDress, place, m_dressUIParent, tabs, items, m_selectDressPop, m_selectButtonBg)

  void GenerateRole();    // she is there, in what the shops offer first
  Routine ChooseDress();  // until the player is content
  Routine ChooseDesign();
  const CharacterModelsData& ModelData() const { return m_modelData; }

 protected:
  void AddListeners() override;

 private:
  void OnButtonClick(const std::string& key);
  void ShowItems(std::string_view category);
  void PutOn(const std::string& dress);
  void Mark(const char* side, const char* design);
  void ReportStep(int step, bool isMandatory) {
    report_->Dispatch(DDNAType::NewTutorialStepComplete, {step, isMandatory});
  }

  Inject<studio::PavoRoleControl> roleControl;
  Inject<studio::DIYCustomizedControl> designs_;
  Inject<ShapingRoleData> shapingRoleData;
  Inject<GameGlobalData> gameGlobalData;
  Inject<studio::PavoUIButtonClickSignal> buttonClickSignal;
  Inject<GameDDNASingle> report_;
  Inject<engine::Random> random_;
  Ref<studio::PavoRoleEntity> m_tempRoleEntity;
  CharacterModelsData m_modelData;
  std::vector<std::string> offered_;
  std::string design_;  // of the two
  bool m_selecting = false;
  Connection clicks_, tabTaps_, itemTaps_;
};

}  // namespace game
