// Every text that players read, by its key and in their language: the table "GameLocalization".
//
//   title->text = texts->Get("txt_play");
//   coins->text = texts->Format("txt_coins", 20);   // "{0} coins"
#pragma once

#include <fmt/core.h>

#include <unordered_map>

#include "framework/kernel/Settings.h"
#include "studio/Fwd.h"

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
  void PostConstruct();

  // The key itself when there is no such text. One named like the key and " Mobile" goes first.
  std::string Get(const std::string& key) const;
  std::string Localize(const std::string& key) const { return Get(key); }
  template <class... Args>
  std::string Format(const std::string& key, const Args&... parameters) const {
    return FormatText(Get(key), fmt::make_format_args(parameters...));
  }

 private:
  static std::string FormatText(const std::string& text, fmt::format_args parameters);

  Inject<framework::GameApplication> kernel_;
  Inject<framework::QVPreferences> preferences_;
  std::unordered_map<std::string, std::string> texts_;  // in the language of the player
};

// The game's own name for it.
using GameLocalization = PavoLocalization;

}  // namespace studio
