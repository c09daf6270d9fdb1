#include "studio/core/Localization.h"

#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "engine/data/Csv.h"
#include "engine/device/Log.h"
#include "engine/frame/World.h"
#include "framework/kernel/GameApplication.h"

namespace studio {
namespace {

void Replace(std::string& text, std::string_view what, std::string_view by) {
  for (std::size_t at = 0; (at = text.find(what, at)) != text.npos; at += by.size()) text.replace(at, what.size(), by);
}

}  // namespace

void PavoLocalization::PostConstruct() {
  const auto table = kernel_->GetWorld().assets->ReadFile("resources/GameLocalization.csv");
  if (!table) return engine::Error("The table of texts is missing");
  std::vector<engine::CsvRow> rows;
  try {
    rows = engine::ReadCsv(*table);
  } catch (const engine::CsvFault& fault) {
    return engine::Error("GameLocalization.csv:{}: {}", fault.line, fault.what());
  }
  if (rows.empty()) return;
  const auto& languages = rows.front().cells;
  const std::string language = preferences_->GetValue("Language", DEFAULT_LANGUAGE);
  const auto found = std::ranges::find(languages, language);
  const auto column = static_cast<std::size_t>(found == languages.end() ? 1 : found - languages.begin());
  for (const engine::CsvRow& row : std::span(rows).subspan(1)) {
    if (column >= row.cells.size()) continue;
    std::string& text = texts_[row.cells.front()] = row.cells[column];
    Replace(text, "\\n", "\n");
  }
}

std::string PavoLocalization::Get(const std::string& key) const {
  for (const std::string& name : {key + " Mobile", key})
    if (const auto text = texts_.find(name); text != texts_.end()) return text->second;
  return key;
}

std::string PavoLocalization::FormatText(const std::string& text, fmt::format_args parameters) {
  try {
    return fmt::vformat(text, parameters);
  } catch (const fmt::format_error& fault) {
    engine::Error("The text \"{}\" cannot be filled: {}", text, fault.what());
    return text;
  }
}

}  // namespace studio
