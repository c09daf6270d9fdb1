// A dress form with one garment: as the player designed it, or a pale hint of what is asked for.
#pragma once

#include "game/Fwd.h"
#include "studio/design/CustomizedControl.h"

namespace game {

class DIYObjectLocation : public framework::GameView {
 public:
  Ref<SceneObject> m_go;  // where the garment hangs
  FIELDS(DIYObjectLocation, m_go)

  void ShowDesign(const std::string& designID);
  void ShowTemplate(const std::string& dressID);  // "top_001"
  void Clear();

 private:
  bool Hang(const std::string& itemID);
  void Unbind() const;

  Inject<studio::PavoAssetControl> assets_;
  Inject<studio::DIYConfigData> config_;
  Inject<studio::DIYCustomizedControl> designs_;
};

}  // namespace game
