// The makers' houses of the street, what can be designed in one, and the popups that open it.
#pragma once

#include "engine/ui/Element.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/player/Makers.h"
#include "studio/core/Popup.h"

namespace game {

// Stands on the button of a house.
class DiyTransformItem : public framework::GameView {
 public:
  int id = 0;                        // 1 to 12
  Ref<engine::CanvasGroup> grayImg;  // lies over a closed house
  Ref<SceneObject> lock;             // on it; out of the way while a larger one hangs there
  Ref<engine::Text> levelText;       // in a badge, while the player's level is too low
  FIELDS(DiyTransformItem, id, grayImg, lock, levelText)

  const GameMakerData& Data() const { return *makerDataMgr->GetMakerData(id); }
  int UnlockLevel() const { return levels_->GetUnlockLevelByBuildID(id).m_level; }
  void Refresh();
  void SetGrayActive(bool gray);  // closed to the eye, whatever it is; false: as it is

 protected:
  void OnStart() override;

 private:
  Inject<GameMakerDataMgr> makerDataMgr;
  Inject<GLD_LevelsConfig> levels_;
};

// A design of the house. A tap opens the designer, if the house is open.
class DiyDressItem : public studio::PavoUINormalButton {
 public:
  Ref<engine::Picture> icon;
  FIELDS_AFTER(PavoUINormalButton, DiyDressItem, icon)

  void InitData(const GameMakerDiyDressData& design);

 protected:
  void OnClick() override;

 private:
  Inject<GameMakerDataMgr> makerDataMgr;
  std::string dressId;
};

// Hangs on a line that grows first.
class MapItemAnimationControl : public Component {
 public:
  Ref<engine::Picture> line;
  Ref<DiyDressItem> item;
  FIELDS(MapItemAnimationControl, line, item)

  void OnAcitve(const GameMakerDiyDressData& design);
};

class DIYDressItemControl : public Component {
 public:
  std::vector<Ref<MapItemAnimationControl>> item;  // as many as a house has designs at most
  FIELDS(DIYDressItemControl, item)

  void Init(const std::vector<GameMakerDiyDressData>& designs);

 private:
  Routine OpenItem(std::vector<GameMakerDiyDressData> designs);
};

// Two buttons that open a house: one with its price in gold, and a grey one for those who cannot pay it.
void ShowPrice(SceneObject& buy, SceneObject& tooDear, int price, bool canPay);

// Offers a closed house, or says which level it takes.
void OpenHouseOffer(World& world, DiyTransformItem& house);

void AddHouses(World& world);

}  // namespace game
