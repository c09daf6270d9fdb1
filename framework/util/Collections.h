// Small helpers for lists, texts and numbers that the standard library lacks.
#pragma once

#include <fmt/core.h>

#include <algorithm>
#include <cassert>
#include <string>
#include <string_view>
#include <vector>

#include "engine/device/Random.h"

namespace framework {

template <class List>
auto& GetRandomItem(List& list, engine::Random& random) {  // which must have one
  assert(!list.empty());
  return list[random.Integer(0, static_cast<int>(list.size()))];
}

template <class List>
auto TakeRandomItem(List& list, engine::Random& random) {  // which then has it no more
  const auto taken = list.begin() + random.Integer(0, static_cast<int>(list.size()));
  auto item = std::move(*taken);
  list.erase(taken);
  return item;
}

// The same items in another order; only the first one's place is certain: it comes last.
template <class List>
List RandomSort(const List& list, engine::Random& random) {
  List mixed;
  for (const auto& item : list) mixed.insert(mixed.begin() + random.Integer(0, static_cast<int>(mixed.size())), item);
  return mixed;
}

template <class List, class Predicate>
int FirstIndex(const List& list, Predicate predicate) {  // -1 when there is none
  const auto found = std::ranges::find_if(list, predicate);
  return found == std::ranges::end(list) ? -1
                                         : static_cast<int>(std::ranges::distance(std::ranges::begin(list), found));
}

inline std::string RemoveNotNumber(std::string text) {  // only its digits stay
  std::erase_if(text, [](char c) { return c < '0' || c > '9'; });
  return text;
}

// What has more letters ends in "... TRUNCATED".
inline std::string SSubstring(std::string_view text, std::size_t maxSize) {
  const auto startsLetter = [](char byte) { return (byte & 0xC0) != 0x80; };
  std::size_t end = 0;
  for (std::size_t letters = 0; end < text.size() && (letters += startsLetter(text[end])) <= maxSize;) ++end;
  return end == text.size() ? std::string(text) : std::string(text.substr(0, end)) + "... TRUNCATED";
}

// Marks that rich texts understand. A colour is a name or "#RRGGBB".
inline std::string Colored(std::string_view message, std::string_view color) {
  return fmt::format("<color={}>{}</color>", color, message);
}
inline std::string Sized(std::string_view message, int size) {
  return fmt::format("<size={}>{}</size>", size, message);
}
inline std::string Bold(std::string_view message) {
  return fmt::format("<b>{}</b>", message);
}
inline std::string Italics(std::string_view message) {
  return fmt::format("<i>{}</i>", message);
}

std::string KiloFormat(int number);                           // 9999 is 9.999K, 10000 is 10.0K
double StandardDeviation(const std::vector<double>& values);  // of all there are; 0 when there are none

}  // namespace framework
