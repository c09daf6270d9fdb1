#include "game/shell/Consent.h"

#include "studio/core/MainController.h"

namespace game {

using framework::ConsentFormType;
using framework::ConsentType;

void ConsentData::OnStart() {
  GameView::OnStart();
  Object().Outlive();
  StartRoutine(AskIfNeeded());
}

Routine ConsentData::AskIfNeeded() {
  co_await engine::Until{[this] { return privacy_->RemoteConsentMode().has_value(); }};
  if (privacy_->RemoteConsentMode() != ConsentFormType::NONE) {
    co_await engine::Until{[this] { return m_CanShowConsent; }};
    controller_->ShowPopup("ConsentForms_PopUp");
  }
  Object().Destroy();
}

void ConsentForm::Answer(ConsentType answer) {
  privacy_->CustomConsentSetConsent(answer);
  CloseBtnClick();
}

// ---------------------------------------------------------------- the settings

void PrivacySettings::OnStart() {
  consentToggle->Set(privacy_->CustomConsentGetConsent() == ConsentType::PA, engine::Notify::No);
  PavoGenericPopupBase::OnStart();
}

void PrivacySettings::OnToggleClicked() {
  privacy_->CustomConsentSetConsent(consentToggle->IsOn() ? ConsentType::PA : ConsentType::NPA);
}

void PrivacySettings::AskWhetherToForget(bool ask) {
  privacySettingsPopUp->SetActive(!ask);
  forgetMePopUp->SetActive(ask);
}

void PrivacySettings::OnConfirmForgetClicked() {
  privacy_->ForgetUser();
  consentToggle->Set(false, engine::Notify::No);
  AskWhetherToForget(false);
}

// ---------------------------------------------------------------- the ways there

void PrivacySettingsButton::AddListeners() {
  sessions_ = plugin_->OnNewQVPSessionEvent.Connect(this, &PrivacySettingsButton::Decide);
}

void PrivacySettingsButton::OnStart() {
  GameView::OnStart();
  Decide();
}

void PrivacySettingsButton::Decide() {
  const ConsentType consent = privacy_->CustomConsentGetConsent();
  const bool answered = consent == ConsentType::PA || consent == ConsentType::NPA;
  m_OriginPrivacyPolicy->SetActive(!answered);
  m_OriginTermsofUes->SetActive(!answered);
  Object().SetActive(answered);
}

void TermsOfUseButton::OnClick() {
  PavoUINormalButton::OnClick();
  device_->OpenPage(pages::TermsOfUse);
}

}  // namespace game
