#include "engine/data/Csv.h"

namespace engine {

std::vector<CsvRow> ReadCsv(std::string_view text) {
  std::vector<CsvRow> rows;
  int line = 1;
  for (std::size_t at = 0; at < text.size(); ++at, ++line) {
    CsvRow row{line, {""}};
    bool quoted = false;
    for (; at < text.size() && (quoted || text[at] != '\n'); ++at) {
      const char c = text[at];
      if (c == '\n') ++line;
      if (c == '"' && quoted && text.substr(at + 1, 1) == "\"")
        row.cells.back() += text[++at];
      else if (c == '"')
        quoted = !quoted;
      else if (c == ',' && !quoted)
        row.cells.emplace_back();
      else if (c != '\r' || quoted)
        row.cells.back() += c;
    }
    if (quoted) throw CsvFault(row.line, "a quotation mark is not closed");
    rows.push_back(std::move(row));
  }
  return rows;
}

}  // namespace engine
