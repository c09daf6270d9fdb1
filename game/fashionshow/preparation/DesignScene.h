// Before a show: a dress form for each garment that it asks for. Each leads through the designer and back; when all but
// the bonus are designed, the show can be cast.
#pragma once

#include "framework/online/Wexo.h"
#include "game/fashionshow/preparation/Stand.h"
#include "game/fashionshow/preparation/Trend.h"
#include "game/fashionshow/shows/ShowList.h"
#include "game/looks/HeroineScene.h"

namespace game {

// Lies at the foot of a stand and leads to the designer.
class GotoDIYButton : public studio::PavoUINormalButton {
 public:
  Ref<engine::Picture> m_icon;
  Ref<studio::PavoLocalizeView> kind;
  Ref<SceneObject> m_bonus, m_noBonus, m_check;
  FIELDS_AFTER(PavoUINormalButton, GotoDIYButton, m_icon, kind, m_bonus, m_noBonus, m_check)

  int m_index = 0;
  Ref<SceneObject> stand;

  void InitButton(const FashionShowData& show, int index);
};

class FashionShowPrepartionSceneManager : public HeroineSceneBase {
 public:
  Ref<SceneObject> m_parent;  // the stands line up about it
  std::shared_ptr<engine::Template> standTemplate, m_buttonTemp;
  Ref<SceneObject> buttons;
  Ref<FashionTrendyUI> m_trendyUI;
  Ref<engine::Text> m_fashionShowName;
  Ref<studio::PavoUITweenScaleButton> goToTheShow;
  Ref<SceneObject> ruler;  // in her hand, in the pose for it
  FIELDS_AFTER(HeroineSceneBase, FashionShowPrepartionSceneManager, m_parent, standTemplate, m_buttonTemp, buttons,
               m_trendyUI, m_fashionShowName, goToTheShow, ruler)

 protected:
  void initScene() override;
  void initCharacter() override;
  void initUI() override;
  void PlayStart() override;
  void OnLateUpdate(float seconds) override;
  void OnButtonClickWithButtonName(PavoUINormalButton& button, const std::string& buttonName) override;

 private:
  void InitModels();
  void ShowWhetherReady();
  void OpenSlot(int index);
  void GotoDesign(int index);
  void GotoTheShow();
  void ShowHandTips() const;

  Inject<FashionShowDataManager> fashionShowDataMgr;
  Inject<studio::DIYCustomizedControl> designs_;
  Inject<studio::PavoLocalization> texts_;
  Inject<GameDDNASingle> report_;
  Inject<framework::WexoSessionStartSignal> wexoSessionStartSignal;
  Inject<engine::Random> random_;
  Connection plays_;
  FashionShow show_;  // none when there is nothing to prepare
};

}  // namespace game
