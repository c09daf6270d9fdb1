// Copies of records in the order of one of their fields.
#pragma once

#include <algorithm>
#include <vector>

namespace framework {

// Records of equal value keep their order.
template <class T, class Field>
std::vector<T> SortedBy(Field T::* field, const std::vector<T>& records) {
  std::vector<T> sorted;
  for (const T& record : records) sorted.insert(std::ranges::upper_bound(sorted, record.*field, {}, field), record);
  return sorted;
}

}  // namespace framework
