// Buttons and back keys with a task of their own.
#pragma once

#include "studio/core/Buttons.h"
#include "studio/core/MainController.h"
#include "studio/core/Popup.h"

namespace studio {

// On the cover: it grows, breathes, and leads into the town.
class PavoStartButton : public PavoUINormalButton {
 public:
  void Show();
  void Hide();

 protected:
  void OnClick() override;
  virtual void PlayPingpong();
  virtual void StopPingpong();

 private:
  bool InShow = false;
};

// Knows what it stands for: class HatButton : public PavoUIDataButton<HatButton, Hat> {};
template <class Button, class Data>
class PavoUIDataButton : public PavoUINormalButton {
 public:
  Data ButtonData{};
  std::function<void(Button&)> OnClickAction;

 protected:
  void OnClick() override {
    PavoUINormalButton::OnClick();
    if (OnClickAction) OnClickAction(static_cast<Button&>(*this));
  }
};

// Hands the back key on to the component beside it that can be closed.
class IBackButtonOwner {
 public:
  virtual ~IBackButtonOwner() = default;
  virtual bool IsShowed() const = 0;
  virtual bool IsBackButtonHeld() const = 0;  // nobody else gets the key meanwhile
  virtual void TriggerCloseButton() = 0;
};

class BackButtonListenHelper : public framework::GameView, public framework::IBackButtonListener {
 public:
  enum class ListenStartPoint { OnRegister, OnStart, AfterStart };  // later listeners hear the key first
  ListenStartPoint _listenStartPoint = ListenStartPoint::OnRegister;
  FIELDS(BackButtonListenHelper, _listenStartPoint)

  void RegisterListener(ListenStartPoint startPoint);
  void UnRegisterListener();
  bool HandleBackButtonPress() override;

 protected:
  void AddListeners() override;
  void RemoveListeners() override { UnRegisterListener(); }
  void OnStart() override;

 private:
  Routine RegisterLater();
  Inject<framework::IBackButtonService> BackButtonService;
  bool _isListening = false;
};
ENUM_NAMES(BackButtonListenHelper::ListenStartPoint, OnRegister, OnStart, AfterStart)

// The back key is a click on its own button, so that all who listen to that hear of it.
class CommonGenericPopup : public PavoGenericPopupBase {
 public:
  Ref<PavoUINormalButton> backButton;
  FIELDS_AFTER(PavoGenericPopupBase, CommonGenericPopup, backButton)

  bool HandleBackButtonPress() override;

 private:
  Inject<PavoUIButtonClickSignal> clicks_;
};

}  // namespace studio
