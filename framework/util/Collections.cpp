#include "framework/util/Collections.h"

#include <cmath>
#include <numeric>

namespace framework {

std::string KiloFormat(int number) {
  constexpr struct {
    int from;
    float divisor;
    int decimals;
    const char* suffix;
  } rows[] = {{1'000'000'000, 1e9f, 3, "G"},
              {10'000'000, 1e6f, 1, "M"},
              {1'000'000, 1e6f, 3, "M"},
              {10'000, 1e3f, 1, "K"},
              {1'000, 1e3f, 3, "K"}};
  for (const auto& row : rows)
    if (number >= row.from)
      return fmt::format("{:.{}f}{}", static_cast<float>(number) / row.divisor, row.decimals, row.suffix);
  return std::to_string(number);
}

double StandardDeviation(const std::vector<double>& values) {
  if (values.empty()) return 0;
  const auto count = static_cast<double>(values.size());
  const double mean = std::accumulate(values.begin(), values.end(), 0.0) / count;
  const auto add = [mean](double sum, double value) { return sum + (value - mean) * (value - mean); };
  return std::sqrt(std::accumulate(values.begin(), values.end(), 0.0, add) / count);
}

}  // namespace framework
