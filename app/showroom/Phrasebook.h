// Shows lines of the game in all its languages.
#pragma once

#include <map>

#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"

namespace app {

class Phrasebook : public engine::Component {
 public:
  engine::Ref<engine::Text> line, speaker, language;
  engine::Ref<engine::Picture> face;
  FIELDS(Phrasebook, line, speaker, language, face)
  OPERATIONS(Phrasebook, NextLanguage, LastLanguage, NextLine)

  void NextLanguage() { Choose(language_ + 1); }
  void LastLanguage() { Choose(language_ + Languages() - 1); }
  void NextLine();

 private:
  void OnCreate() override;
  std::size_t Languages() const;
  void Choose(std::size_t language);
  void Show();
  const std::string& Get(const std::string& key) const;

  std::map<std::string, std::vector<std::string>> texts_;  // by key, in the order of the columns
  std::size_t language_ = 0, line_ = 0;
};

}  // namespace app
