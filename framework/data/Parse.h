// Values from texts that players and servers write: the whole text, in the notation of the code, or nothing.
#pragma once

#include <charconv>
#include <optional>
#include <string_view>

namespace framework {

template <class T>
std::optional<T> ParseNumber(std::string_view text) {
  T number{};
  const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
  return read.ec == std::errc() && read.ptr == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

std::optional<bool> ParseBool(std::string_view text);  // true or false in any case of letters, between blanks

}  // namespace framework
