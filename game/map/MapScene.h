// The street with the player's studio and the makers' houses, from which everything else is reached.
#pragma once

#include "engine/draw/ParticleSystem.h"
#include "engine/ui/ScrollView.h"
#include "framework/online/Publishing.h"
#include "game/diy/requests/Requests.h"
#include "game/foundation/SceneBase.h"
#include "game/looks/Portraits.h"
#include "game/map/Logo.h"
#include "game/map/ShowPicker.h"
#include "studio/ui/ItemList.h"

namespace game {

// A show that is under way, in the list at the edge of the street.
class FashionShowRunningItem : public PavoUINormalButton {
 public:
  Ref<engine::Text> m_CityName;
  FIELDS_AFTER(PavoUINormalButton, FashionShowRunningItem, m_CityName)

  void InitItem(const FashionShow& show, int index);
  const FashionShow& Show() const { return fashionShowData; }

 private:
  FashionShow fashionShowData;
  Inject<studio::PavoLocalization> texts_;
};

class MapSceneManager : public GameGenericSceneBase {
 public:
  // What scrolls, and what lies over it: that is out of the way while something has come near.
  Ref<engine::ScrollView> m_MapBuildingParent;
  Ref<SceneObject> building, buttons;
  // A house that came near.
  Ref<SceneObject> diyGrayObj, clickDiyparent, lockObj;
  Ref<DIYDressItemControl> designs;
  Ref<engine::ParticleSystem> unlockPaticle, buildingParticleSystem;
  // The studio, in the street and near.
  Ref<SceneObject> studio, studioNavigation, clickStudioparent;
  Ref<engine::Text> logoText;
  Ref<engine::Picture> logoImg;
  Ref<engine::Picture> m_AvatarImage;  // the heroine's portrait, on the way to the settings
  // Shows.
  Ref<SceneObject> m_fashionShowCount, m_newShowCount, m_curFashionShow;
  Ref<studio::ItemList> m_FashionShowRunParent;
  Ref<FashionShowMapPopup> fashionShowObj;
  Ref<SceneObject> fashionShowScaleParent;
  FIELDS_AFTER(GameGenericSceneBase, MapSceneManager, m_MapBuildingParent, building, buttons, diyGrayObj,
               clickDiyparent, lockObj, designs, unlockPaticle, buildingParticleSystem, studio, studioNavigation,
               clickStudioparent, logoText, logoImg, m_AvatarImage, m_fashionShowCount, m_newShowCount,
               m_curFashionShow, m_FashionShowRunParent, fashionShowObj, fashionShowScaleParent)

 protected:
  void AddListeners() override;
  void OnStart() override;
  void OnUpdate(float seconds) override;
  void initCharacter() override;
  void OnLoadingFinished() override;
  void OnButtonClickWithButtonName(PavoUINormalButton& button, const std::string& buttonName) override;
  void OnPopupClose(const std::string& key) override;
  void OnBackButtonClick() override;

 private:
  void ShowLogo();
  void FreshFashionShowUI();
  void EnterShow(const FashionShow& show);
  void FollowShow();
  bool CanShowRateus() const;
  void ShowRateUsPopup();

  void ShowFashionShowPopup();
  void CloseFashionShowPopup();

  // Something of the street comes near and is raised above a veil; then it goes back to its place.
  enum class Near { Nothing, Moving, House, Studio };
  glm::vec2 PlaceOfStreet(const SceneObject& thing, float scale) const;
  Routine ComeNear(Ref<SceneObject> thing, Ref<SceneObject> veil, Ref<SceneObject> front);
  Routine GoBack(Ref<SceneObject> veil);
  void MoveStreet(glm::vec2 place, float scale);
  void ShowButtons(bool visible);
  void LetGo();  // the street can be moved again

  Routine OnDiyClick(Ref<DiyTransformItem> house);
  Routine OnStudioClick();
  Routine UnlockBuilding();
  Routine PlayAutoEffect(Ref<DiyTransformItem> house);
  DiyTransformItem* HouseOf(int id) const;

  Inject<FashionShowDataManager> fashionDataManager;
  Inject<GameGlobalData> gameGlobalData;
  Inject<ChallengCharacterImageGraber> portraits_;
  Inject<LevelDataManager> levelDataManager;
  Inject<studio::PavoLocalization> texts_;
  Inject<framework::IRateUsService> RateUsService;
  Inject<engine::WallClock> clock_;
  Inject<SetTopActiveSignal> setTopActiveSignal;
  Inject<LogoDesignDoneClickSignal> doneClickSignal;
  Inject<PlayerLevelUpSignal> playeLevelUpSignal;
  Inject<studio::PavoLanguageUpdateSingal> languageSignal_;
  Inject<DIYRequestSystemStartupSignal> letters_;
  Inject<GameDDNASingle> report_;

  Near near_ = Near::Nothing;
  Ref<DiyTransformItem> currentButton;  // the house that is near
  Ref<SceneObject> raised_, home_;
  int place_ = 0;  // among the others at home
  glm::vec2 raisedFrom_{0}, originBuildingPos{0};
  float window_ = 0;  // its width
  Connection logos_, levels_, languages_;
};

}  // namespace game
