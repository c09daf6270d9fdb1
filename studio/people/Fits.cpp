#include "studio/people/Fits.h"

#include <fmt/format.h>

#include <algorithm>

namespace studio {
namespace {

struct Row {
  std::string_view over;   // part of the id of what is worn on top
  std::string_view below;  // part of an id, or what numbers from `first` to `last` follow
  int first, last;         // 0: none follows
  std::string_view hides;  // the numbers of its materials
};

constexpr Row rows[] = {
    {"diy_jacket_001", "top_", 1, 8, "12"},
    {"diy_jacket_001", "dress_", 1, 2, "134"},
    {"diy_jacket_001", "dress_", 3, 7, "13"},
    {"diy_jacket_001", "dress_", 8, 8, "1"},
    {"diy_jacket_001", "body", 0, 0, "2"},
    {"diy_jacket_002", "top_", 1, 8, "1"},
    {"diy_jacket_002", "dress_", 1, 1, "34"},
    {"diy_jacket_002", "dress_", 2, 8, "3"},
    {"diy_jacket_002", "body", 0, 0, "2"},
    {"diy_jacket_003", "top_", 1, 8, "1"},
    {"diy_jacket_003", "dress_", 1, 2, "34"},
    {"diy_jacket_003", "dress_", 3, 8, "3"},
    {"diy_jacket_003", "body", 0, 0, "2"},
    {"diy_jacket_004", "top_", 1, 8, "1"},
    {"diy_jacket_004", "dress_", 1, 2, "345"},
    {"diy_jacket_004", "dress_", 3, 3, "34"},
    {"diy_jacket_004", "dress_", 4, 5, "3"},
    {"diy_jacket_004", "dress_", 6, 6, "34"},
    {"diy_jacket_004", "dress_", 7, 7, "35"},
    {"diy_jacket_004", "dress_", 8, 8, "34"},
    {"diy_jacket_004", "body", 0, 0, "2"},
    {"diy_jacket_005", "top_", 1, 8, "12"},
    {"diy_jacket_005", "dress_", 1, 2, "12345"},
    {"diy_jacket_005", "dress_", 3, 3, "1234"},
    {"diy_jacket_005", "dress_", 4, 5, "123"},
    {"diy_jacket_005", "dress_", 6, 8, "1234"},
    {"diy_jacket_005", "body", 0, 0, "2"},
    {"diy_top_003", "bottom_", 1, 8, "1"},
    {"diy_top_006", "bottom_", 1, 8, "1"},
    {"diy_top_007", "bottom_", 1, 8, "1"},
    {"diy_top_008", "bottom_", 1, 8, "1"},
    {"diy_top_009", "bottom_", 1, 8, "1"},
    {"top_001", "body", 0, 0, "2"},  // the basic one, too
    {"top_004", "body", 0, 0, "2"},
    {"top_006", "body", 0, 0, "2"},
    {"top_007", "body", 0, 0, "2"},
    {"top_008", "body", 0, 0, "2"},
    {"dress_001", "body", 0, 0, "2"},
    {"dress_002", "body", 0, 0, "2"},
    {"diy_dress_007", "body", 0, 0, "2"},
    {"diy_dress_008", "body", 0, 0, "2"},
};

bool Has(std::string_view id, std::string_view part) {
  return id.find(part) != std::string_view::npos;
}
bool IsDesigned(std::string_view id) {
  return Has(id, "diy");
}

bool IsMeant(const Row& row, std::string_view other) {
  for (int number = row.first; number <= row.last; ++number)
    if (Has(other, number ? fmt::format("{}{:03}", row.below, number) : std::string(row.below))) return true;
  return false;
}

}  // namespace

std::uint32_t HiddenBelow(std::string_view worn, std::string_view other) {
  if (worn == other || (IsDesigned(worn) && IsDesigned(other))) return 0;
  const auto row = std::ranges::find_if(rows, [&](const Row& each) {
    return IsDesigned(worn) == IsDesigned(each.over) && Has(worn, each.over) && IsMeant(each, other);
  });
  std::uint32_t parts = 0;
  if (row != std::end(rows))
    for (const char number : row->hides) parts |= 1u << (number - '1');
  return parts;
}

}  // namespace studio
