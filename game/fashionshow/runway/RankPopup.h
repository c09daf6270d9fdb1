// The leaderboard: where the show has put the player among thirteen rivals, and the coins for it, which she has
// already.
#pragma once

#include "engine/ui/Picture.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "game/appearance/ShapingNamePopup.h"
#include "game/fashionshow/runway/ShowJudge.h"
#include "game/looks/Portraits.h"
#include "game/looks/Strangers.h"
#include "studio/core/Popup.h"

namespace game {

void OpenLeaderboard(studio::PavoMainController& controller);

// A popup whose parts slide in from the sides and out again, by their own PavoTweenShowOrHide.
class SlidingView : public framework::AppModalView {
 protected:
  void OnOpen() override;
  void OnClose() override;

 private:
  void Slide(bool in, std::function<void()> done);
};

class RankItemButton : public framework::GameView {
 public:
  Ref<SceneObject> m_normalBg, m_focusBg, m_star, m_myselfHeadIconBg, m_coinGo, m_tweenParent;
  Ref<engine::Picture> m_rankIcon, m_headIcon;
  Ref<engine::Text> m_rankText, m_roleName, m_score, m_gainCoin;
  FIELDS(RankItemButton, m_normalBg, m_focusBg, m_star, m_myselfHeadIconBg, m_coinGo, m_tweenParent, m_rankIcon,
         m_headIcon, m_rankText, m_roleName, m_score, m_gainCoin)

  void SetData(const RecordVideoData& row, int coins);
  void PlayTween();
  void UpdateName(const std::string& name);

 private:
  Inject<studio::PavoLocalization> texts;
  Inject<ChallengCharacterImageGraber> portraits;
  Inject<Strangers> strangers;
  Inject<ShapingNameChangeSignal> renamed_;
  Connection names_;
};

class RankPopupControl : public studio::PavoGenericPopupBase {
 public:
  Ref<engine::ScrollView> scrollView;
  Ref<SceneObject> m_RankItemGrid, loadTips, collectButton;
  Ref<engine::Text> m_buttonText;
  FIELDS_AFTER(PavoGenericPopupBase, RankPopupControl, scrollView, m_RankItemGrid, loadTips, collectButton,
               m_buttonText)

 protected:
  void OnStart() override;
  void OnButtonClickWithButtonName(const std::string& buttonName) override;

 private:
  Routine LoadRows();
  Routine MoveToPlayer();
  Routine Collect();

  Inject<TShowData> ShowData;
  Inject<ShowJudge> judge;
  Inject<GameRecordStateModel> gameRecordStateModel;
  Inject<GLD_LeaderBoardBaseCoinConfig> rewards;
  Inject<CurrencyDataManager> CurrencyManager;
  Inject<LevelDataManager> LevelManager;
  Inject<studio::PavoAudio> audio;
  Inject<studio::PavoLocalization> texts;
  Inject<GameDDNASingle> report;
  Inject<TShowPlayTrophySignal> showPlayTrophySignal;
  bool m_collect = false;
};

}  // namespace game
