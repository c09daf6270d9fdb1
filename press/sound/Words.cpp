#include "press/sound/Words.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <stdexcept>

namespace press::sound {

float ReadNumber(std::string_view text) {
  float number = 0;
  const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
  if (read.ec != std::errc() || read.ptr != text.data() + text.size())
    throw std::runtime_error("not a number: '" + std::string(text) + "'");
  return number;
}

float ReadNote(std::string_view name) {
  constexpr std::string_view letters = "c d ef g a b";
  const auto letter =
      name.empty() || name[0] == ' ' ? std::string_view::npos : letters.find(static_cast<char>(std::tolower(name[0])));
  if (letter == std::string_view::npos) throw std::runtime_error("not a note: '" + std::string(name) + "'");
  auto note = static_cast<float>(letter);
  std::size_t at = 1;
  for (; at < name.size() && (name[at] == '#' || name[at] == 'b'); ++at) note += name[at] == '#' ? 1.f : -1.f;
  if (at == name.size()) throw std::runtime_error("a note without its octave: '" + std::string(name) + "'");
  return note + 12 * (ReadNumber(name.substr(at)) + 1);
}

std::string_view Trim(std::string_view text) {
  const auto first = text.find_first_not_of(" \t\r"), last = text.find_last_not_of(" \t\r");
  return first == std::string_view::npos ? "" : text.substr(first, last - first + 1);
}

std::string_view WithoutComment(std::string_view line) {
  return line.substr(0, line.find("//"));
}

void Settings::Read(const std::string& name, const std::string& value, std::span<const std::string_view> known) {
  if (std::find(known.begin(), known.end(), name) == known.end())
    throw std::runtime_error("unknown setting '" + name + "'");
  // Pitches may be written as notes.
  values_[name] =
      !value.empty() && std::isalpha(static_cast<unsigned char>(value[0])) ? ReadNote(value) : ReadNumber(value);
}

void Settings::ReadPair(const std::string& pair, std::span<const std::string_view> known) {
  const auto equals = std::min(pair.find('='), pair.size());
  Read(pair.substr(0, equals), pair.substr(std::min(equals + 1, pair.size())), known);
}

float Settings::Get(const std::string& name, float otherwise) const {
  const auto found = values_.find(name);
  return found == values_.end() ? otherwise : found->second;
}

}  // namespace press::sound
