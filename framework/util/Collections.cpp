#include "framework/util/Collections.h"

#include <bit>
#include <cmath>
#include <locale>
#include <numeric>

#include "engine/ui/Unicode.h"

namespace framework {

int CombineHashes(std::span<const int> hashes) {
  if (hashes.size() == 1) return hashes.front();
  const std::size_t half = std::bit_floor(hashes.size() - 1);
  const auto first = static_cast<unsigned>(CombineHashes(hashes.first(half)));
  return static_cast<int>(first * 33 ^ static_cast<unsigned>(CombineHashes(hashes.subspan(half))));
}

std::string ToTitle(std::string_view text) {
  static const std::locale letters("C.UTF-8");
  bool begins = true;
  std::u32string title = engine::DecodeUtf8(text);
  for (char32_t& each : title) {
    const auto letter = static_cast<wchar_t>(each);
    each = static_cast<char32_t>(begins ? std::toupper(letter, letters) : std::tolower(letter, letters));
    begins = !std::isalpha(letter, letters) && letter != L'\'';
  }
  return engine::EncodeUtf8(title);
}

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

std::string KiloFormat(float number) {
  return KiloFormat(static_cast<int>(std::floor(number)));
}

double StandardDeviation(const std::vector<double>& values) {
  if (values.empty()) return 0;
  const auto count = static_cast<double>(values.size());
  const double mean = std::accumulate(values.begin(), values.end(), 0.0) / count;
  const auto add = [mean](double sum, double value) { return sum + (value - mean) * (value - mean); };
  return std::sqrt(std::accumulate(values.begin(), values.end(), 0.0, add) / count);
}

}  // namespace framework
