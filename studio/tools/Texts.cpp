/*
 * Turns colours, vectors, times and ranks into text and some of them back, and fits pictures into
 * rectangles. The functions keep no state. Reading goes through one strict number parser, and text
 * that it refuses becomes a default value instead of an error.
 */
#include "studio/tools/Texts.h"

#include <charconv>

#include "engine/device/Log.h"

namespace studio {
namespace {

const engine::DateTime epoch = engine::DateTime::Of(1970, 1, 1);

// Skips leading spaces, which from_chars does not do itself, and then demands that the number
// reaches the end of the text: " 12" is 12, while "12 ", "12a" and an empty text give nothing.
template <class Number>
std::optional<Number> Parse(std::string_view text, auto... base) {
  while (text.starts_with(' ')) text.remove_prefix(1);
  Number number{};
  const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), number, base...);
  return fault == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

}  // namespace

PZTool::Color PZTool::Color1To255(const Color& color) {
  const auto whole = [](float part) { return std::nearbyint(part * 255); };
  return {whole(color.r), whole(color.g), whole(color.b), whole(color.a)};
}

bool PZTool::ColorEqual(const Color& a, const Color& b) {
  constexpr float step = 0.004f;  // one of 255
  return std::abs(a.r - b.r) <= step && std::abs(a.g - b.g) <= step && std::abs(a.b - b.b) <= step;
}

// Each part must lie within 0 to 1 to fill exactly two digits: 0.5 becomes 127.5, rounds to 128
// and reads 80.
std::string PZTool::ColorToString(const Color& color) {
  const Color whole = Color1To255(color);
  return fmt::format("{:02X}{:02X}{:02X}{:02X}", static_cast<int>(whole.r), static_cast<int>(whole.g),
                     static_cast<int>(whole.b), static_cast<int>(whole.a));
}

PZTool::Color PZTool::StringToColor(std::string_view text) {
  const auto bits = Parse<std::uint32_t>(text, 16);
  if (!bits || (text.size() != 6 && text.size() != 8)) return {};
  // Six digits move up a byte and get full alpha: FF8000 becomes FF8000FF, which splits into 255,
  // 128, 0 and 255.
  const std::uint32_t all = text.size() == 6 ? *bits << 8 | 0xFF : *bits;
  const auto part = [&](int shift) { return static_cast<float>(all >> shift & 0xFF); };
  return Color255To1({part(24), part(16), part(8), part(0)});
}

glm::vec3 PZTool::CreateVecotr3(std::string_view text) {
  if (text.size() < 2) return glm::vec3(0);
  std::vector<float> parts;
  // Drops the first and last character, whatever they are, and cuts the rest at the commas: "(1,
  // 2.5, 3)" gives "1", " 2.5" and " 3".
  for (std::string_view rest = text.substr(1, text.size() - 2); !rest.empty();) {
    const std::size_t end = std::min(rest.find(','), rest.size());
    const auto part = Parse<float>(rest.substr(0, end));
    if (!part) return glm::vec3(0);
    parts.push_back(*part);
    // The last part has no comma after it, so the step past the comma is held to what is left.
    rest.remove_prefix(std::min(end + 1, rest.size()));
  }
  return parts.size() == 3 ? glm::vec3(parts[0], parts[1], parts[2]) : glm::vec3(0);
}

std::string PZTool::Vector3ToString(const glm::vec3& vector) {
  return fmt::format("({}, {}, {})", vector.x, vector.y, vector.z);
}

std::int64_t PZTool::ConvertDateTime(engine::DateTime time) {
  return std::chrono::duration_cast<std::chrono::seconds>(time - epoch).count();
}

engine::DateTime PZTool::StringConverToDateTime(std::string_view seconds) {
  return epoch + std::chrono::seconds(Parse<std::int64_t>(seconds).value_or(0));
}

std::string PZTool::DateToStirng(engine::DateTime time) {
  const auto [year, month, day, hour, minute, second, weekday] = time.Fields();
  return fmt::format("{}-{}-{} {}:{}:{}", year, month, day, hour, minute, second);
}

std::string PZTool::RankSuffix(int rank) {
  constexpr const char* suffixes[] = {"th", "st", "nd", "rd"};
  const int ones = rank % 10;
  // The tens digit decides before the ones: 112 has tens 1 and gets "th", while 22 gets "nd".
  // Negative ones also take "th", since they cannot index the table.
  const bool isTeen = rank % 100 / 10 == 1;
  return fmt::format("{}{}", rank, isTeen || ones > 3 || ones < 0 ? "th" : suffixes[ones]);
}

engine::Rect PZTool::AutoAdaptImage(glm::vec2 rectangle, glm::vec2 picture) {
  const glm::vec2 fill = rectangle / picture;
  // The larger ratio fills its side completely and the other side is cropped. A square picture of
  // 100 in a rectangle of 200 by 100 has ratios 2 and 1, so it shows its full width and the middle
  // half of its height, from 0.25. No side of the picture may be 0.
  const glm::vec2 part = fill / std::max(fill.x, fill.y);
  const glm::vec2 from = (1.f - part) / 2.f;
  return {from.x, from.y, part.x, part.y};
}

std::shared_ptr<engine::Sprite> PZTool::GetSprite(const std::filesystem::path& file) {
  if (!std::filesystem::exists(file)) return nullptr;
  try {
    return std::make_shared<engine::Sprite>(engine::Texture::Load(file));
  } catch (const engine::Image::Fault& fault) {
    engine::Error("{}: {}", file.string(), fault.what());
    return nullptr;
  }
}

bool PZTool::SetImageSprite(engine::Picture& image, const std::filesystem::path& file, glm::vec2 size) {
  auto sprite = GetSprite(file);
  if (!sprite) return false;
  image.sprite = std::move(sprite);
  const glm::vec2 fit = size / image.sprite->size;
  // The smaller ratio wins, so nothing sticks out: 200 by 50 into 100 by 100 has ratios 0.5 and 2
  // and becomes 100 by 25. Small pictures are enlarged likewise.
  image.Object().AddPane().SetSize(image.sprite->size * std::min(fit.x, fit.y));
  return true;
}

}  // namespace studio
