// Something of the street comes near: a house with what is sewn in it, or the studio with its doors. The street grows
// until it stands in the middle, and it is raised above a veil. A tap beside it, or the back key, lets it go again.
#pragma once

#include "engine/draw/ParticleSystem.h"
#include "engine/ui/ScrollView.h"
#include "game/map/Houses.h"

namespace game {

class StreetCloseUp : public framework::GameView {
 public:
  // What scrolls, and what lies over it: that is out of the way meanwhile.
  Ref<engine::ScrollView> m_MapBuildingParent;
  Ref<SceneObject> building, buttons;
  Ref<SceneObject> studio, studioNavigation, clickStudioparent;
  Ref<SceneObject> diyGrayObj, clickDiyparent, lockObj;
  Ref<DIYDressItemControl> designs;
  Ref<engine::ParticleSystem> unlockPaticle, buildingParticleSystem;
  FIELDS(StreetCloseUp, m_MapBuildingParent, building, buttons, studio, studioNavigation, clickStudioparent, diyGrayObj,
         clickDiyparent, lockObj, designs, unlockPaticle, buildingParticleSystem)

  bool IsNear() const { return near_ != Near::Nothing; }
  void Leave();  // unless it still moves
  DiyTransformItem* HouseOf(int id) const;
  // The street passes until a house that was bought elsewhere is in the middle, and cheers it.
  Routine Cheer(Ref<DiyTransformItem> house);

 protected:
  void AddListeners() override;
  void OnStart() override;
  void OnUpdate(float seconds) override;

 private:
  enum class Near { Nothing, Moving, House, Studio };
  void OnButtonClick(studio::PavoUINormalButton& button);
  glm::vec2 PlaceOfStreet(const SceneObject& thing, float scale) const;
  Routine ComeNear(Ref<SceneObject> thing, Ref<SceneObject> veil, Ref<SceneObject> front);
  Routine GoBack(Ref<SceneObject> veil);
  void MoveStreet(glm::vec2 place, float scale);
  void Hold();  // the street cannot be moved, nor left
  void LetGo();

  Routine OnDiyClick(Ref<DiyTransformItem> house);
  Routine OnStudioClick();
  Routine UnlockBuilding();

  Inject<studio::PavoMainController> m_MainController;
  Inject<studio::PavoAudio> audio;
  Inject<studio::PavoUIButtonClickSignal> clicked_;
  Inject<studio::PavoPopupClosedSignal> popupClosed_;
  Near near_ = Near::Nothing;
  Ref<DiyTransformItem> currentButton;  // the house that is near
  Ref<SceneObject> raised_, home_;
  int place_ = 0;  // among the others at home
  glm::vec2 raisedFrom_{0}, originBuildingPos{0};
  float window_ = 0;  // its width
  Connection clicks_, closes_;
};

}  // namespace game
