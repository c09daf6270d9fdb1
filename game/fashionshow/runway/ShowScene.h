// The scene of a show: one of five stages with its guests, and what follows the last model: score, leaderboard, a new
// level, and the way home.
#pragma once

#include "framework/online/Ads.h"
#include "game/fashionshow/runway/Audience.h"
#include "game/fashionshow/runway/CharacterControl.h"
#include "game/fashionshow/shows/ShowList.h"
#include "game/looks/HeroineScene.h"

namespace game {

class TShowSceneManager : public HeroineSceneBase {
 public:
  Ref<TShowCharacterControl> characterControl;
  Ref<RunwayAudience> audience;
  Ref<SceneObject> sceneParent;                                                   // of the stage
  Ref<engine::Animator> trophyAnimation01, trophyAnimation02, trophyAnimation03;  // for the first three
  std::vector<std::vector<std::string>> understudies;  // what is worn in a show for which nobody was hired
  FIELDS_AFTER(HeroineSceneBase, TShowSceneManager, characterControl, audience, sceneParent, trophyAnimation01,
               trophyAnimation02, trophyAnimation03, understudies)

 protected:
  void AddListeners() override;
  void initScene() override;
  void initCharacter() override;
  bool IsReady() const override { return audience->IsSeated(); }
  void OnLoadingFinished() override;
  void OnPopupClose(const std::string& key) override;
  void OnBackButtonClick() override {}  // a show is not left in its midst

  virtual int Guests() const;

  Inject<FashionShowDataManager> shows;
  Inject<engine::Random> random;

 private:
  std::vector<CharacterModelsData> Models() const;
  void ChartBostActive(const framework::LocationResult& shown);
  Routine WaitBelow();
  Routine ShowRankPopup();
  void PlayTrophyAnimation(int rank);
  void ShowLevelUp();

  Inject<CharacterModelsManager> modelsManager;
  Inject<TShowData> ShowData;
  Inject<TShowPlayTrophySignal> showPlayTrophySignal;
  Inject<framework::ILocationManager> ads_;
  Inject<framework::LocationShownSignal> LocationShowSignal;
  Connection trophies_, covers_;
};

}  // namespace game
