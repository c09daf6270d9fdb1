// Every text that players read, by its key and in their language: the table "GameLocalization".
//
//   title->text = texts->Get("txt_play");
//   coins->text = texts->Format("txt_coins", 20);   // "{0} coins"
//
// On screen a PavoLocalizeView beside the text does it, and follows when the player chooses another language. Who sets
// texts by code listens to PavoLanguageUpdateSingal.
#pragma once

#include <fmt/core.h>

#include <unordered_map>

#include "engine/device/Device.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "framework/kernel/Settings.h"
#include "studio/core/Modules.h"

namespace studio {

enum class PavoLanguage {
  English,
  ChineseSimplified,
  Japanese,
  Korean,
  ChineseTraditional,
  Russia,
  French,
  Italien,
  German,
  Spanish,
  Portuguese,
};
ENUM_NAMES(PavoLanguage, English, ChineseSimplified, Japanese, Korean, ChineseTraditional, Russia, French, Italien,
           German, Spanish, Portuguese)

class PavoLocalization {
 public:
  static constexpr const char* DEFAULT_LANGUAGE = "language_en";
  static constexpr bool isActive = true;  // texts are never shown as they stand in content
  void PostConstruct();

  // The key itself when there is no such text. One named like the key and " Mobile" goes first.
  std::string Get(const std::string& key) const { return Get(key, mLanguageIndex); }
  std::string Localize(const std::string& key) const { return Get(key); }
  template <class... Args>
  std::string Format(const std::string& key, const Args&... parameters) const {
    return FormatText(Get(key), fmt::make_format_args(parameters...));
  }
  std::string GetIn(const std::string& language, const std::string& key) const;
  bool Exists(const std::string& key) const;

  // Languages go by the names of the table's columns. One without a column is shown in the default one.
  const std::string& Language() const { return mLanguage; }
  void SetLanguage(const std::string& name);
  // Takes the place of the table until the next start: lines of "key = text" in one language.
  void Set(const std::string& language, std::string_view table);
  const std::vector<std::string>& KnownLanguages() const { return mLanguages; }
  bool IsDictionaryLoaded() const { return !mDictionary.empty(); }

 private:
  static std::string FormatText(const std::string& text, fmt::format_args parameters);
  const std::string* Find(const std::string& key, std::size_t language) const;
  std::string Get(const std::string& key, std::size_t language) const;
  std::size_t ColumnOf(const std::string& language) const;
  void LoadCSV(std::string_view table);
  void LoadOneLanguage(const std::string& name);
  void ReadOneLanguage(std::string_view table);

  Inject<framework::GameApplication> kernel_;
  Inject<framework::QVPreferences> preferences_;
  std::unordered_map<std::string, std::vector<std::string>> mDictionary;  // a text for each language
  std::vector<std::string> mLanguages;
  std::string mLanguage;
  std::size_t mLanguageIndex = 0;
};

// The game's own name for it.
using GameLocalization = PavoLocalization;

// Which language it is: the player's choice, else that of the device.
class PavoLanguageSetting {
 public:
  PavoLanguage Language() const { return m_Language; }
  static std::string GetLanguageName(PavoLanguage language);            // of the column
  static PavoLanguage GetDeviceLanguage(std::string_view languageTag);  // such as "zh_CN"
  void LoadLanguage();
  void SetLanguage(PavoLanguage language);  // for good

 private:
  Inject<engine::Device> device_;
  Inject<framework::QVPreferences> preferences_;
  Inject<PavoLocalization> texts_;
  PavoLanguage m_Language = PavoLanguage::English;
};

struct PavoLanguageSetSingal : engine::Signal<PavoLanguage> {};  // asks for another language
struct PavoLanguageUpdateSingal : engine::Signal<> {};           // it has come

class PavoLanguageCommand : public framework::GameCommand<PavoLanguage> {
 public:
  void Execute(PavoLanguage languageType) override;

 private:
  Inject<PavoLanguageSetting> setting_;
  Inject<PavoLanguageUpdateSingal> updateSignal;
};

class PavoLocalizationModule : public PavoModuleBase {
 protected:
  void InitSignals() override;
  void CleanSignals() override { Unbind<PavoLanguageSetSingal, PavoLanguageUpdateSingal>(); }

 private:
  Inject<PavoLanguageSetting> setting_;
};

// Shows the text of its key, or the picture whose path that text is, on its object.
class PavoLocalizeView : public framework::GameView {
 public:
  std::string key;  // none: the text that stands there
  bool resetImageSize = true;
  FIELDS(PavoLocalizeView, key, resetImageSize)

  void SetKey(std::string newKey);

 protected:
  void AddListeners() override;
  void OnEnable() override;
  void OnStart() override;
  virtual void OnLocalize();

 private:
  Inject<PavoLocalization> texts_;
  Inject<PavoLanguageUpdateSingal> updateSignal;
  bool started_ = false;
  Connection updates_;
};

}  // namespace studio
