// The street's letters: they come one by one, are read, and lead to the designer. When the player comes back from
// there, the follower answers.
#pragma once

#include "game/diy/requests/RequestViews.h"

namespace game {

class DIYRequestSystem : public framework::GameView {
 public:
  studio::PavoFloatRange _contentGenerateDelayTime{3, 10};  // seconds until one more letter comes
  Ref<SceneObject> _panelParent;                            // lies over the street while letters are read
  std::shared_ptr<engine::Template> followerPanel, contentPanel, resultPanel;
  FIELDS(DIYRequestSystem, _contentGenerateDelayTime, _panelParent, followerPanel, contentPanel, resultPanel)

 protected:
  void AddListeners() override;

 private:
  Routine OnSystemStartup();
  Routine GenerateLater();
  Routine FinishCurrContent(DIYRequestContentData letter);

  void OnButtonClick(studio::PavoUINormalButton& button);
  void ShowFollowerPanel();
  void ShowContentPanel(const DIYRequestFollowerAvatar& avatar);
  Routine SwitchContentPanel(Ref<DIYRequestFollowerAvatar> avatar);
  Routine HideContentPanel();
  enum class Then { Stay, Design };
  Routine Close(Then then);
  void Design(const DIYRequestContentData& letter) const;

  Inject<DIYRequestData> RequestData;
  Inject<DIYRequestSystemStartupSignal> startup_;
  Inject<studio::PavoUIButtonClickSignal> clicks_;
  Inject<studio::PavoMainController> mainController_;
  Inject<GameRecordStateModel> record_;
  Inject<engine::Random> random_;
  Inject<studio::PavoAudio> audio_;
  Ref<DIYRequestFollowerPanel> _followerPanel;
  Ref<DIYRequestContentPanel> _contentPanel;
  Ref<DIYRequestResultPanel> answer_;
  int shownLetter_ = 0;
  engine::Running moving_;  // panels come or go
  std::vector<Connection> listening_;
};

}  // namespace game
