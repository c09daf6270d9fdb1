// Tables as text: a line a row, cells apart by commas. A cell may stand in quotation marks and then hold commas, line
// ends and doubled marks.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct CsvRow {
  int line = 0;
  std::vector<std::string> cells;
};

struct CsvFault : std::runtime_error {
  CsvFault(int line, const std::string& what) : std::runtime_error(what), line(line) {}
  int line;
};

std::vector<CsvRow> ReadCsv(std::string_view text);  // throws CsvFault

}  // namespace engine
