// Small helpers for lists, texts and numbers that the standard library lacks.
#pragma once

#include <fmt/ranges.h>

#include <algorithm>
#include <array>
#include <cassert>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "engine/data/Record.h"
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

// The first of each key, in their order.
template <class List, class KeyOf>
auto SelectDistinct(const List& list, KeyOf keyOf) {
  std::vector<std::ranges::range_value_t<List>> distinct;
  std::set<std::decay_t<std::invoke_result_t<KeyOf, std::ranges::range_reference_t<const List>>>> seen;
  for (const auto& each : list)
    if (seen.insert(std::invoke(keyOf, each)).second) distinct.push_back(each);
  return distinct;
}

template <class Map, class Other>
Map Minus(Map map, const Other& subtrahend) {  // without its keys
  std::erase_if(map, [&](const auto& row) { return subtrahend.contains(row.first); });
  return map;
}

// ---------------------------------------------------------------- hashes, and tuples as text

int CombineHashes(std::span<const int> hashes);  // two by two

template <class T>
int GetHashCode(const T& value) {
  if constexpr (requires { *value, !value; })
    if (!value) return 0;  // a pointer to nothing, or an empty option
  return static_cast<int>(std::hash<T>()(value));
}
template <class... Items>
int GetHashCode(const std::tuple<Items...>& tuple) {
  return std::apply([](const Items&... items) { return CombineHashes(std::array{GetHashCode(items)...}); }, tuple);
}

template <class List>
int CalculateHash(const List& list) {  // their order counts
  unsigned hash = 0;
  for (const auto& each : list) hash = hash * 31 + static_cast<unsigned>(GetHashCode(each));
  return static_cast<int>(hash);
}

template <class... Items>
std::string ToString(const std::tuple<Items...>& tuple) {  // (a, True)
  const auto text = [](const auto& item) {
    if constexpr (std::is_same_v<decltype(item), const bool&>)
      return std::string(item ? "True" : "False");
    else
      return fmt::format("{}", item);
  };
  return std::apply(
      [&](const Items&... items) { return fmt::format("({})", fmt::join(std::array{text(items)...}, ", ")); }, tuple);
}

// ---------------------------------------------------------------- texts and numbers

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

std::string ToTitle(std::string_view text);  // Each Word Begins Large

// Marks that rich texts understand. A colour is a name or "#RRGGBB".
enum class Colors {
  aqua,
  black,
  blue,
  brown,
  cyan,
  darkblue,
  fuchsia,
  green,
  grey,
  lightblue,
  lime,
  magenta,
  maroon,
  navy,
  olive,
  purple,
  red,
  silver,
  teal,
  white,
  yellow
};
ENUM_NAMES(Colors, aqua, black, blue, brown, cyan, darkblue, fuchsia, green, grey, lightblue, lime, magenta, maroon,
           navy, olive, purple, red, silver, teal, white, yellow)
inline std::string Colored(std::string_view message, std::string_view color) {
  return fmt::format("<color={}>{}</color>", color, message);
}
inline std::string Colored(std::string_view message, Colors color) {
  return Colored(message, engine::NameOf(color));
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
std::string KiloFormat(float number);                         // without its fraction
double StandardDeviation(const std::vector<double>& values);  // of all there are; 0 when there are none

}  // namespace framework
