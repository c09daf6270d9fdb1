// Imani in the opening: she is dressed, first from the shops and later in one of two designs, and stands by while
// others talk.
#pragma once

#include "engine/ui/Viewfinder.h"

#include "game/foundation/Signals.h"
#include "game/looks/ShapingRoleData.h"
#include "game/looks/Strangers.h"
#include "studio/design/CustomizedControl.h"
#include "studio/ui/ItemList.h"

namespace game {

// Where the camera is, and how the viewfinder keeps her in the window from there.
struct ModelFraming {
  glm::vec3 camera;
  glm::vec3 window;  // focus, breadth, covered
};

class FtueStageOneChangeDress : public framework::GameView {
 public:
  Ref<engine::Camera> camera;  // of her room
  Ref<engine::Viewfinder> viewfinder;
  Ref<SceneObject> m_dressUIParent;   // her wardrobe
  Ref<studio::ItemList> tabs, items;  // in it
  Ref<SceneObject> m_selectDressPop;  // the two designs
  Ref<engine::Picture> m_selectButtonBg;
  FIELDS(FtueStageOneChangeDress, camera, viewfinder, m_dressUIParent, tabs, items, m_selectDressPop, m_selectButtonBg)

  void GenerateRole(SceneObject& stand);  // she is there, in what the shops offer first
  void StandAt(SceneObject& stand);
  void Act(const std::string& movement);
  void StepBack();        // until others have room beside her
  Routine ChooseDress();  // until the player is content
  Routine ChooseDesign();
  const CharacterModelsData& ModelData() const { return m_modelData; }

 protected:
  void AddListeners() override;

 private:
  void OnButtonClick(const std::string& key);
  void ShowItems(const std::string& category);
  ModelFraming Framing() const;
  void LookAt(const ModelFraming& framing);
  Routine SlideWardrobe(float from, float to);
  void PutOn(const std::string& dress);
  void ShowOff(const std::string& dress);
  void Mark(const char* side, const char* design);

  Inject<studio::PavoRoleControl> roleControl;
  Inject<studio::DIYCustomizedControl> designs_;
  Inject<studio::PavoAssetControl> wardrobe_;
  Inject<ShapingRoleData> shapingRoleData;
  Inject<Strangers> strangers_;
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
