// The street with the player's studio and the makers' houses, from which everything else is reached.
#pragma once

#include "framework/online/Publishing.h"
#include "game/diy/requests/Requests.h"
#include "game/foundation/SceneBase.h"
#include "game/looks/Portraits.h"
#include "game/map/CloseUp.h"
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
  Ref<StreetCloseUp> street;
  Ref<engine::Text> logoText;
  Ref<engine::Picture> logoImg;
  Ref<engine::Picture> m_AvatarImage;  // the heroine's portrait, on the way to the settings
  // Shows.
  Ref<SceneObject> m_fashionShowCount, m_newShowCount, m_curFashionShow;
  Ref<studio::ItemList> m_FashionShowRunParent;
  Ref<FashionShowMapPopup> fashionShowObj;
  Ref<SceneObject> fashionShowScaleParent;
  FIELDS_AFTER(GameGenericSceneBase, MapSceneManager, street, logoText, logoImg, m_AvatarImage, m_fashionShowCount,
               m_newShowCount, m_curFashionShow, m_FashionShowRunParent, fashionShowObj, fashionShowScaleParent)

 protected:
  void AddListeners() override;
  void OnStart() override;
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
  Routine PlayAutoEffect(Ref<DiyTransformItem> house);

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

  Connection logos_, levels_, languages_;
};

}  // namespace game
