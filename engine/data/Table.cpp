#include "engine/data/Table.h"

#include "engine/data/Json.h"

namespace engine {

std::vector<TableRow> ReadTable(std::string_view text) {
  std::vector<TableRow> rows;
  int line = 1;
  for (std::size_t at = 0; at < text.size();) {
    TableRow row{line, {""}};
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
      else
        row.cells.back() += c;
    }
    if (quoted) throw Json::Fault(row.line, "a quotation mark is not closed");
    ++at;
    ++line;
    rows.push_back(std::move(row));
  }
  return rows;
}

}  // namespace engine
