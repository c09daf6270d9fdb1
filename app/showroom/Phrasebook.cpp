/*
 * Reads the table of texts once on creation and then shows one line of dialogue at a time with its
 * speaker, face and language name. Changing the language or the line only moves an index and calls
 * Show, which looks everything up afresh.
 */
#include "app/showroom/Phrasebook.h"

#include "engine/assets/Assets.h"
#include "engine/frame/World.h"
#include "engine/ui/Interface.h"
#include "studio/core/ByteReader.h"

namespace app {
namespace {

using namespace engine;

struct Language {
  const char *name, *tag;
};
// A language's place here is also its index into the texts of a row, so entries must not be
// reordered apart from the table.
constexpr Language languages[] = {
    // in the order of the table's columns
    {"English", "en"},       {"简体中文", "zh_hans"}, {"日本語", "ja"},    {"한국어", "ko"},
    {"繁體中文", "zh_hant"}, {"Русский", "ru"},       {"Français", "fr"},  {"Italiano", "it"},
    {"Deutsch", "de"},       {"Español", "es"},       {"Português", "pt"},
};

struct Line {
  const char *text, *speaker, *face;
};
constexpr Line lines[] = {
    {"txt_story_dialog_1", "txt_rival", "art/heads/rival"},
    {"txt_story_dialog_5", "txt_heroine", "art/heads/heroine_happy"},
    {"txt_story_dialog_9", "txt_rival", "art/heads/rival_happy"},
    {"txt_story_dialog_10", "txt_heroine", "art/heads/heroine_angry"},
    {"txt_story_dialog_12", "txt_bestie", "art/heads/friend"},
};

}  // namespace

void Phrasebook::OnCreate() {
  const auto table = GetWorld().assets->ReadFile("resources/GameLocalization.csv").value_or("");
  studio::GameByteReader reader(table);
  while (const auto* row = reader.ReadCSV())
    texts_[row->buffer[0]] = {row->buffer.begin() + 1, row->buffer.begin() + row->size};
  Show();
}

std::size_t Phrasebook::Languages() const {
  return std::size(languages);
}

void Phrasebook::Choose(std::size_t language) {
  // The remainder closes the circle: LastLanguage from index 0 asks for 0 + 11 - 1 = 10, the last,
  // and NextLanguage from 10 asks for 11, which becomes 0.
  language_ = language % Languages();
  GetWorld().interface->fonts.SetLanguage(languages[language_].tag);
  Show();
}

void Phrasebook::NextLine() {
  line_ = (line_ + 1) % std::size(lines);
  Show();
}

const std::string& Phrasebook::Get(const std::string& key) const {
  const auto found = texts_.find(key);
  // An unknown key, or a row too short for this language, shows the key itself. The result may
  // then refer to the caller's argument, so it has to be copied before a temporary key is gone.
  return found == texts_.end() || found->second.size() <= language_ ? key : found->second[language_];
}

void Phrasebook::Show() {
  const Line& now = lines[line_];
  line->text = Get(now.text);
  speaker->text = Get(now.speaker);
  language->text = languages[language_].name;
  face->sprite = GetWorld().assets->Load<Sprite>(now.face);
}

}  // namespace app
