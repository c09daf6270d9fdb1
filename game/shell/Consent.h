// What may be done with what is known of the player: the question at the first start, the privacy settings, and the
// pages that say more. The answers live with the publisher's plugin, which also knows whether it has to ask.
#pragma once

#include "engine/device/Device.h"
#include "engine/ui/Button.h"
#include "game/Fwd.h"
#include "studio/core/PluginManager.h"
#include "studio/core/Popup.h"

namespace game {

namespace pages = studio::pages;

// Waits, whatever scene comes, until the plugin knows which form the player has to see and the game lets it open.
class ConsentData : public framework::GameView {
 public:
  bool m_CanShowConsent = false;
  FIELDS(ConsentData, m_CanShowConsent)

 protected:
  void OnStart() override;

 private:
  Routine AskIfNeeded();

  Inject<studio::PavoMainController> controller_;
  Inject<framework::QVPPrivacySettings> privacy_;
};

// Both answers are good ones, and closing is none: without a yes, ads do not follow the player's interests.
class ConsentForm : public studio::PavoGenericPopupBase {
 public:
  FIELDS_AFTER(PavoGenericPopupBase, ConsentForm)
  OPERATIONS(ConsentForm, OnClickConsentAccept, OnClickConsentDecline, OnClickPrivacyPolicy)

  void OnClickConsentAccept() { Answer(framework::ConsentType::PA); }
  void OnClickConsentDecline() { Answer(framework::ConsentType::NPA); }
  void OnClickPrivacyPolicy() { device_->OpenPage(pages::PrivacyPolicy); }

 private:
  void Answer(framework::ConsentType answer);

  Inject<framework::QVPPrivacySettings> privacy_;
  Inject<engine::Device> device_;
};

// Opened by the plugin, whoever asks it for its settings.
class PrivacySettings : public studio::PavoGenericPopupBase {
 public:
  Ref<engine::Toggle> consentToggle;
  Ref<SceneObject> privacySettingsPopUp, forgetMePopUp;  // one of them shows
  FIELDS_AFTER(PavoGenericPopupBase, PrivacySettings, consentToggle, privacySettingsPopUp, forgetMePopUp)
  OPERATIONS(PrivacySettings, OnToggleClicked, OnForgetMeClicked, OnConfirmForgetClicked, OnCancelForgetClicked,
             OnClickPrivacyPolicy)

  void OnToggleClicked();
  void OnForgetMeClicked() { AskWhetherToForget(true); }
  void OnConfirmForgetClicked();
  void OnCancelForgetClicked() { AskWhetherToForget(false); }
  void OnClickPrivacyPolicy() { device_->OpenPage(pages::PrivacyPolicy); }

 protected:
  void OnStart() override;

 private:
  void AskWhetherToForget(bool ask);

  Inject<framework::QVPPrivacySettings> privacy_;
  Inject<engine::Device> device_;
};

// Leads to the privacy settings. It is there once the player has answered; until then two plain links are.
class PrivacySettingsButton : public framework::GameView {
 public:
  Ref<SceneObject> m_OriginPrivacyPolicy, m_OriginTermsofUes;
  FIELDS(PrivacySettingsButton, m_OriginPrivacyPolicy, m_OriginTermsofUes)
  OPERATIONS(PrivacySettingsButton, OnClick)

  void OnClick() { privacy_->ShowPrivacySettings({}); }

 protected:
  void AddListeners() override;
  void OnStart() override;

 private:
  void Decide();

  Inject<framework::QVPPrivacySettings> privacy_;
  Inject<framework::QVPCore> plugin_;
  Connection sessions_;
};

class TermsOfUseButton : public studio::PavoUINormalButton {
 public:
  FIELDS_AFTER(PavoUINormalButton, TermsOfUseButton)

 protected:
  void OnClick() override;

 private:
  Inject<engine::Device> device_;
};

}  // namespace game
