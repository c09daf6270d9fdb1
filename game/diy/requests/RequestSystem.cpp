#include "game/diy/requests/RequestSystem.h"

#include "engine/device/Random.h"
#include "engine/frame/World.h"
#include "game/fashionshow/preparation/Garments.h"
#include "studio/core/MainController.h"

namespace game {

using studio::PavoTweenShowOrHide;
using studio::PavoUIButtonID;

void DIYRequestSystem::AddListeners() {
  GameView::AddListeners();
  listening_.push_back(startup_->Connect(this, [this] { StartRoutine(OnSystemStartup()); }));
  listening_.push_back(clicks_->Connect(this, &DIYRequestSystem::OnButtonClick));
}

// ---------------------------------------------------------------- they come, and are answered

Routine DIYRequestSystem::OnSystemStartup() {
  RequestData->SetProcessing(-1);
  const auto& letters = RequestData->ContentDatas();
  const auto sewn = std::ranges::find(letters, true, &DIYRequestContentData::IsDesigned);
  if (sewn != letters.end()) co_await FinishCurrContent(*sewn);
  co_await GenerateLater();
}

// While the player reads, nothing changes in her hands.
Routine DIYRequestSystem::GenerateLater() {
  float delay = random_->Float(_contentGenerateDelayTime.From, _contentGenerateDelayTime.To);
  for (; delay > 0; co_await engine::NextFrame{})
    if (!_followerPanel) delay -= GetWorld().clock.Delta();
  RequestData->GenerateContent();
}

// First it is off the list: no power cut brings its likes twice.
Routine DIYRequestSystem::FinishCurrContent(DIYRequestContentData letter) {
  co_await engine::Until{[this] { return !mainController_->sceneSwitchControl && !mainController_->isPopupShowing(); }};
  RequestData->RemoveContentData(letter.Id);
  record_->AddCharacterFans(letter.EarnedLikes());
  answer_ = resultPanel->Instantiate(&Object()).Get<DIYRequestResultPanel>();
  co_await answer_->Answer(std::move(letter));
  answer_->Object().Destroy();
}

// ---------------------------------------------------------------- they are read

void DIYRequestSystem::OnButtonClick(studio::PavoUINormalButton& button) {
  if (moving_.IsRunning() || answer_) return;
  if (button.ButtonKey() == "Letters") return ShowFollowerPanel();
  if (!_contentPanel || !_contentPanel->Object().Get<PavoTweenShowOrHide>()->IsShowed()) return;
  if (button.ButtonID() == PavoUIButtonID::DIY_Request_Avatar)
    moving_ = StartRoutine(SwitchContentPanel(Ref(dynamic_cast<DIYRequestFollowerAvatar&>(button))));
  if (button.ButtonID() == PavoUIButtonID::DIY_Request_Content_Go) moving_ = StartRoutine(Close(Then::Design));
  if (button.ButtonID() == PavoUIButtonID::DIY_Request_Content_Close) moving_ = StartRoutine(Close(Then::Stay));
}

void DIYRequestSystem::ShowFollowerPanel() {
  if (_followerPanel || RequestData->ContentDatas().empty()) return;
  audio_->PlaySound(studio::PavoAudioID::Popup_Open, false);
  _panelParent->SetActive(true);
  _followerPanel = followerPanel->Instantiate(_panelParent.Get()).Get<DIYRequestFollowerPanel>();
  _followerPanel->Init(RequestData->ContentDatas());
  _followerPanel->Object().Get<PavoTweenShowOrHide>()->Show(
      [this] { ShowContentPanel(_followerPanel->FirstAvatar()); });
}

void DIYRequestSystem::ShowContentPanel(const DIYRequestFollowerAvatar& avatar) {
  shownLetter_ = avatar.LetterId();
  _contentPanel = contentPanel->Instantiate(_panelParent.Get()).Get<DIYRequestContentPanel>();
  _contentPanel->Init(*RequestData->GetContentData(shownLetter_), avatar.Object());
}

Routine DIYRequestSystem::SwitchContentPanel(Ref<DIYRequestFollowerAvatar> avatar) {
  if (avatar->LetterId() == shownLetter_) co_return;
  co_await HideContentPanel();
  ShowContentPanel(*avatar);
}

Routine DIYRequestSystem::HideContentPanel() {
  _contentPanel->SlideBack();
  co_await engine::Until{[this] { return _contentPanel->Object().Get<PavoTweenShowOrHide>()->IsHided(); }};
  _contentPanel->Object().Destroy();
}

Routine DIYRequestSystem::Close(Then then) {
  audio_->PlaySound(studio::PavoAudioID::Popup_Close, false);
  co_await HideContentPanel();
  auto* heads = _followerPanel->Object().Get<PavoTweenShowOrHide>();
  heads->Hide();
  co_await engine::Until{[heads] { return heads->IsHided(); }};
  _followerPanel->Object().Destroy();
  _panelParent->SetActive(false);
  if (then == Then::Design) Design(*RequestData->GetContentData(shownLetter_));
}

// Which garment of that kind is chosen there.
void DIYRequestSystem::Design(const DIYRequestContentData& letter) const {
  RequestData->SetProcessing(letter.Id);
  OpenDesigner(GetWorld(), letter.SceneType);
}

void AddRequests(World& world) {
  world.types
      .Add<DIYBackButtonProcessor, DIYRequestBadge, DIYRequestContent, DIYRequestContentPanel, DIYRequestFollowerAvatar,
           DIYRequestFollowerPanel, DIYRequestReminder, DIYRequestResultPanel, DIYRequestSystem>();
  world.contexts.AddBinder("game", [](engine::Context& game) {
    game.BindShared<DIYRequestConfigData, DIYRequestData, DIYRequestContentAmountChangedSignal,
                    DIYRequestSystemStartupSignal, DIYRequestShowReminderSignal, DIYRequestHideReminderSignal,
                    DIYRequestUseContentStepSignal, DIYRequestUnUseContentStepSignal,
                    DIYRequestResetContentStepUsageSignal, DIYRequestCommitContentUsageSignal,
                    DIYRequestContentStepClickSignal>();
  });
}

}  // namespace game
