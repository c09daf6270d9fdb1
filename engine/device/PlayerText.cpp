#include "engine/device/PlayerText.h"

#include "engine/data/Json.h"
#include "engine/data/Table.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/device/Machine.h"

namespace engine {
namespace {

// As the columns of the table are called.
std::string Language(const Machine& machine) {
  const std::string tag = machine.device->LanguageTag();
  const bool isTraditional = tag.ends_with("TW") || tag.ends_with("HK");
  const std::string own = tag.starts_with("zh") ? (isTraditional ? "zh_hant" : "zh_hans") : tag.substr(0, 2);
  return machine.preferences->Text("Language", "language_" + own);
}

}  // namespace

std::string PlayerText(const Machine& machine, std::string_view key) {
  try {
    const std::string file = ReadFile(machine.paths.data / "resources/GameLocalization.csv").value_or("");
    const std::vector<TableRow> rows = ReadTable(file);
    const auto row = std::ranges::find_if(rows, [=](const TableRow& each) { return each.cells.front() == key; });
    if (row == rows.end()) return std::string(key);
    const auto& languages = rows.front().cells;
    const auto column = static_cast<std::size_t>(std::ranges::find(languages, Language(machine)) - languages.begin());
    return row->cells.at(column < row->cells.size() ? column : 1);
  } catch (const std::exception& fault) {
    Warn("The texts cannot be read: {}", fault.what());
    return std::string(key);
  }
}

}  // namespace engine
