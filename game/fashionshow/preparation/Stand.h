// A place for one garment: on a dress form, as the player designed it or as a pale hint of what is asked for; and on
// who will wear it, once she is hired.
#pragma once

#include "game/looks/ShapingRoleData.h"
#include "studio/design/CustomizedControl.h"

namespace game {

class DIYObjectLocation : public framework::GameView {
 public:
  Ref<SceneObject> m_go;          // where the garment hangs
  Ref<SceneObject> form, podium;  // on what, and what a model stands on
  glm::vec3 _alignAreaSize{0};    // where there is no form, the garment fills this, in metres
  FIELDS(DIYObjectLocation, m_go, form, podium, _alignAreaSize)

  void ShowDesign(const std::string& designID);
  void ShowTemplate(const std::string& dressID);  // "top_001"
  void ShowModel(const CharacterModelsData& model, const std::string& designID);
  void Clear();

  // She stands there at ease, in what she brings along and in the design; null when the catalogue lacks her.
  PavoRoleEntity* GenerateModel(const CharacterModelsData& model, const std::string& designID, SceneObject& place);

 private:
  bool Hang(const std::string& itemID);
  void Unbind() const;
  void FillArea() const;

  Inject<studio::PavoAssetControl> assets_;
  Inject<studio::DIYConfigData> config_;
  Inject<studio::DIYCustomizedControl> designs_;
  Inject<studio::PavoRoleControl> roles_;
  Inject<ShapingRoleData> looks_;
  Inject<engine::Random> random_;
};

}  // namespace game
