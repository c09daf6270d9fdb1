// The designs of a show find their models: each is hired, dressed and sent on, until the last one leads to the runway.
#pragma once

#include "game/fashionshow/preparation/HirePanel.h"
#include "game/fashionshow/preparation/Stand.h"
#include "game/foundation/SceneBase.h"
#include "studio/people/FigureView.h"

namespace game {

class FashionShowDressUpSceneManager : public GameGenericSceneBase {
 public:
  Ref<FashionShowDressUpUI> m_dressUpUI;
  Ref<DIYObjectLocation> m_hanger;  // shows the design that waits for a model
  Ref<SceneObject> place;           // of the model
  Ref<engine::Camera> mainCamera;
  Ref<studio::FigureView> view;
  FIELDS_AFTER(GameGenericSceneBase, FashionShowDressUpSceneManager, m_dressUpUI, m_hanger, place, mainCamera, view)

 protected:
  void AddListeners() override;
  void initUI() override;
  void PlayStart() override;
  void OnButtonClickWithButtonName(PavoUINormalButton& button, const std::string& buttonName) override;

 private:
  Routine ChangePanels();
  void OfferModels();
  void GenerateRole(const CharacterModelsData& model);
  void Hire();
  void Redress(const std::string& dressID);
  void LookAt(studio::DressView best);
  void OnNextUI();
  Routine SeeOff();
  void GotoTheShow();

  Inject<FashionShowDataManager> fashionDataManager;
  Inject<studio::PavoRoleControl> roles_;
  Inject<studio::DIYCustomizedControl> designs_;
  Inject<studio::PavoAssetControl> wardrobe_;
  Inject<GameDDNASingle> report_;
  FashionShow show_;
  Ref<PavoRoleEntity> m_tempRoleEntity;  // the model, from the moment she is picked
  Connection picks_, categories_, garments_;
};

}  // namespace game
