// How letters look: what they wish for, the heads of those who wrote, a letter, the answer, and the reminder in the
// designer.
#pragma once

#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "framework/kernel/BackButton.h"
#include "game/diy/requests/Requests.h"
#include "game/looks/Portraits.h"
#include "studio/core/Buttons.h"
#include "studio/core/TweenWidgets.h"
#include "studio/design/CustomizedControl.h"

namespace game {

// The back key presses a panel's own close button. While the panel is there, it goes to nobody else.
class DIYBackButtonProcessor : public framework::GameView, public framework::IBackButtonListener {
 public:
  Ref<studio::PavoUINormalButton> closeButton;  // none: the panel closes by itself
  FIELDS(DIYBackButtonProcessor, closeButton)

  bool HandleBackButtonPress() override;

 protected:
  void AddListeners() override;
  void RemoveListeners() override { BackButtonService->RemoveListener(*this); }

 private:
  Inject<framework::IBackButtonService> BackButtonService;
};

// What a letter wishes for, each with the sign of its step.
class DIYRequestContent : public framework::GameView {
 public:
  Ref<SceneObject> _bgPanel, row;
  std::shared_ptr<engine::Template> _toolTemplate, _stepTemplate;
  FIELDS(DIYRequestContent, _bgPanel, row, _toolTemplate, _stepTemplate)

  struct StepContent {
    Ref<SceneObject> ToolTrans, StepTrans;
    DIYRequestContentStepData Data;
  };
  const std::vector<StepContent>& Steps() const { return _steps; }

  enum class Taps { Ignored, Told };  // told by DIYRequestContentStepClickSignal
  void Init(const DIYRequestContentData& letter, Taps taps);
  void ResetAllSteps();                  // all are seen
  void HideOtherStep(DIYStepType step);  // the others shrink and go
  void ResetStep(DIYStepType step);      // the others are gone

 private:
  std::shared_ptr<engine::Sprite> IconOf(const DIYRequestContentStepData& step);

  Inject<DIYRequestConfigData> ConfigData;
  Inject<studio::DIYConfigData> designs_;
  Inject<studio::DIYCustomizedControl> pictures_;
  Inject<DIYRequestContentStepClickSignal> ContentStepClickSignal;
  std::vector<StepContent> _steps;
  std::vector<Connection> taps_;
};

class DIYRequestFollowerAvatar : public studio::PavoUINormalButton {
 public:
  Ref<engine::Picture> _bgImage, _iconImage;
  FIELDS_AFTER(PavoUINormalButton, DIYRequestFollowerAvatar, _bgImage, _iconImage)

  void Init(const DIYRequestContentData& letter);
  int LetterId() const { return letterId_; }

 private:
  Inject<DIYRequestConfigData> ConfigData;
  Inject<ChallengCharacterImageGraber> portraits_;
  int letterId_ = 0;
};

// The heads of all who wrote, the first letter on top.
class DIYRequestFollowerPanel : public framework::GameView {
 public:
  Ref<SceneObject> avatars;
  std::shared_ptr<engine::Template> _avatarTemplate;
  FIELDS(DIYRequestFollowerPanel, avatars, _avatarTemplate)

  void Init(const std::vector<DIYRequestContentData>& letters);
  DIYRequestFollowerAvatar& FirstAvatar() const { return *avatars->Find<DIYRequestFollowerAvatar>(); }
};

// A letter. It slides out of the head of its writer.
class DIYRequestContentPanel : public framework::GameView {
 public:
  Ref<SceneObject> _arrowTrans, _contentParent;
  Ref<engine::Text> _titleText, _likesText;
  std::shared_ptr<engine::Template> _contentTemplate;
  FIELDS(DIYRequestContentPanel, _arrowTrans, _contentParent, _titleText, _likesText, _contentTemplate)

  void Init(const DIYRequestContentData& letter, const SceneObject& avatar);
  void SlideBack();

 private:
  Inject<DIYRequestConfigData> ConfigData;
  Inject<studio::PavoLocalization> texts_;
  glm::vec3 _startPos{0};
};

// The answer: a heart when all is there, else a smile. Nobody is scolded.
class DIYRequestResultPanel : public framework::GameView {
 public:
  Ref<SceneObject> _followerParent, _contentParent;
  Ref<engine::Picture> _emojiImage;
  Ref<engine::Text> _likesText;
  std::shared_ptr<engine::Template> _contentTemplate, _avatarTemplate, _resultImageTemplate;
  std::shared_ptr<engine::Sprite> _emojiHappySprite, _emojiSmileSprite;
  FIELDS(DIYRequestResultPanel, _followerParent, _contentParent, _emojiImage, _likesText, _contentTemplate,
         _avatarTemplate, _resultImageTemplate, _emojiHappySprite, _emojiSmileSprite)

  Routine Answer(DIYRequestContentData letter);

 private:
  Inject<studio::PavoAudio> audio_;
  Inject<studio::PavoLocalization> texts_;
};

// In the designer: all wishes for a moment, then in each step its own, until that is on the garment. It knows in the
// end which came true.
class DIYRequestReminder : public framework::GameView {
 public:
  std::shared_ptr<engine::Template> _contentTemplate;
  FIELDS(DIYRequestReminder, _contentTemplate)

 protected:
  void AddListeners() override;
  void OnStart() override;

 private:
  struct Counter {
    DIYStepType step;
    std::string wantedId;
    int count = 0;  // on the garment
  };
  Counter* CounterOf(DIYStepType step);
  void Use(DIYStepType step, const std::string& id, int change);
  void Refresh();
  void Show(bool show);
  Routine ShowAllSteps();

  Inject<DIYRequestData> RequestData;
  Inject<DIYRequestShowReminderSignal> shows_;
  Inject<DIYRequestHideReminderSignal> hides_;
  Inject<DIYRequestUseContentStepSignal> uses_;
  Inject<DIYRequestUnUseContentStepSignal> unUses_;
  Inject<DIYRequestResetContentStepUsageSignal> resets_;
  Inject<DIYRequestCommitContentUsageSignal> commits_;
  std::vector<Counter> _contentStepCounters;
  Ref<DIYRequestContent> _content;
  DIYStepType _currStepType = DIYStepType::None;
  bool _allStepShowed = false;
  engine::Running opening_;
  std::vector<Connection> listening_;
};

// The envelope in the street: there while letters wait, with their number.
class DIYRequestBadge : public framework::GameView {
 public:
  Ref<engine::Text> _numberText;
  Ref<studio::PavoTweenShowOrHide> envelope;
  FIELDS(DIYRequestBadge, _numberText, envelope)

  void RefreshNumber();

 protected:
  void AddListeners() override;
  void OnStart() override;

 private:
  Inject<DIYRequestData> RequestData;
  Inject<DIYRequestContentAmountChangedSignal> ContentAmountChangedSignal;
  Connection changes_;
};

}  // namespace game
