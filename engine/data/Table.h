// A table as spreadsheets write it: a row a line, with commas between its cells. A cell may stand in quotation marks,
// and then holds commas, line ends and doubled marks. In every cell "\n" breaks the line. Empty lines are no rows, and
// no row ends with an empty cell.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct TableRow {
  int line = 0;
  std::vector<std::string> cells;
};

std::vector<TableRow> ReadTable(std::string_view text);  // throws Json::Fault

// The cells of the next row from this place on, which moves behind it. Nothing when none is left, or when a quotation
// mark is not closed.
std::optional<std::vector<std::string>> ReadRow(std::string_view text, std::size_t& at);

}  // namespace engine
