#include "studio/core/Popup.h"

#include "studio/core/MainController.h"

namespace studio {

void PavoGenericPopupBase::AddListeners() {
  GameView::AddListeners();
  m_ModaleView = Object().Get<framework::AppModalView>();
  backButtonService->AddListener(*this);
  clicks_ = uiButtonClickSignal->Connect(this, &PavoGenericPopupBase::OnUIButtonClick);
  removes_ = m_CloseSignal->Connect(this, &PavoGenericPopupBase::CloseBtnClick);
  if (!m_ModaleView) return LogError("there is no AppModalView on {}", Object().Name());
  auto* moving = Object().Get<framework::PopupView>();
  opened_ = (moving ? moving->ShownEvent : m_ModaleView->OpenCompleteEvent)
                .Connect(this, &PavoGenericPopupBase::OnShowFinished);
  closed_ = m_ModaleView->CloseCompleteEvent.Connect(this, &PavoGenericPopupBase::ClosePopup);
}

void PavoGenericPopupBase::OnStart() {
  GameView::OnStart();
  ShowPopup();
  popupShowSignal->Dispatch(m_PopupKey);
}

void PavoGenericPopupBase::ShowPopup() {
  if (m_NeedAudio) soundManagerPop->PlaySound({"showPopupAudio"}, framework::SoundLayer::Main, false);
}

void PavoGenericPopupBase::CloseBtnClick() {
  if (m_ModaleView) m_ModaleView->Close();
}

void PavoGenericPopupBase::ClosePopup() {
  popupClosedSignal->Dispatch(m_PopupKey);
  onClose();
}

// ---------------------------------------------------------------- buttons and the back key

// One that another popup covers leaves the key to whoever is in front.
bool PavoGenericPopupBase::HandleBackButtonPress() {
  if (m_ModaleView && m_ModaleView->IsInBackground()) return false;
  if (m_MainController->TouchEnable()) CloseBtnClick();
  return true;
}

// All popups hear all buttons: one behind another is not meant.
void PavoGenericPopupBase::OnUIButtonClick(PavoUINormalButton& button) {
  if (!Object().IsActive() || (m_ModaleView && m_ModaleView->IsInBackground())) return;
  if (button.UseButtonID()) return OnButtonClickWithButtonId(button.ButtonID());
  OnButtonClickWithButtonName(button.ButtonKey());
}

void PavoGenericPopupBase::OnButtonClickWithButtonId(PavoUIButtonID buttonID) {
  if (buttonID == PavoUIButtonID::Popup_Close) CloseBtnClick();
}

}  // namespace studio
