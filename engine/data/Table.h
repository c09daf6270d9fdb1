// A table as spreadsheets write it: a row a line, with commas between its cells. A cell may stand in quotation marks, and
// then holds commas, line ends and doubled marks.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct TableRow {
  int line = 0;
  std::vector<std::string> cells;
};

std::vector<TableRow> ReadTable(std::string_view text);  // throws Json::Fault

}  // namespace engine
