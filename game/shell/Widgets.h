// Small things that the shell's screens are made of.
#pragma once

#include "engine/ui/Text.h"
#include "game/Fwd.h"
#include "studio/core/Localization.h"

namespace game {

// Draws a line below a text, as long as the text is in any language.
class TextUnderLine : public Component {
 public:
  Ref<engine::Text> originText, underlineText;
  FIELDS(TextUnderLine, originText, underlineText)

 protected:
  void OnStart() override;
  void OnLateUpdate(float seconds) override;

 private:
  float oneWidth_ = 0, drawn_ = 0;
};

// A logo that is written anew in Chinese, and follows the language that she chooses.
class LogoLocation : public framework::GameView {
 public:
  Ref<SceneObject> m_EnglishObj, m_ChineseObj;
  FIELDS(LogoLocation, m_EnglishObj, m_ChineseObj)

 protected:
  void OnStart() override;

 private:
  void OnLocalize();

  Inject<studio::PavoLocalization> texts_;
  Inject<studio::PavoLanguageUpdateSingal> chosen_;
  Connection languages_;
};

// A splash: after a while the next scene comes.
class Logo : public Component {
 public:
  float sleepTime = 5;
  std::string nextSceneName;
  FIELDS(Logo, sleepTime, nextSceneName)

 protected:
  void OnStart() override { StartRoutine(LeadOn()); }

 private:
  Routine LeadOn();
};

}  // namespace game
