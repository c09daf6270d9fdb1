// The words of the sound texts: settings are written name=value.
#pragma once

#include <map>
#include <span>
#include <string>
#include <string_view>

namespace press::sound {

// All of these throw std::runtime_error that says what is wrong; whoever reads the file adds the line.
float ReadNumber(std::string_view text);
float ReadNote(std::string_view name);  // "C4" is 60

std::string_view Trim(std::string_view text);
std::string_view WithoutComment(std::string_view line);  // comments begin with //

class Settings {
 public:
  void Read(const std::string& name, const std::string& value, std::span<const std::string_view> known);
  void ReadPair(const std::string& pair, std::span<const std::string_view> known);  // name=value
  float Get(const std::string& name, float otherwise) const;

 private:
  std::map<std::string, float> values_;
};

}  // namespace press::sound
