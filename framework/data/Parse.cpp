#include "framework/data/Parse.h"

#include <cctype>

namespace framework {

std::optional<bool> ParseBool(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n";
  text.remove_prefix(std::min(text.size(), text.find_first_not_of(blanks)));
  text = text.substr(0, text.find_last_not_of(blanks) + 1);
  for (const bool value : {true, false}) {
    const std::string_view word = value ? "true" : "false";
    if (std::ranges::equal(text, word, {}, [](unsigned char letter) { return std::tolower(letter); })) return value;
  }
  return std::nullopt;
}

}  // namespace framework
