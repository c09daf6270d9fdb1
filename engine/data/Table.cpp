#include "engine/data/Table.h"

#include <algorithm>

#include "engine/data/Json.h"

namespace engine {
namespace {

bool EndsLine(std::string_view text, std::size_t at) {
  return at >= text.size() || text[at] == '\n' || text[at] == '\r';
}

// Skips empty lines, and whatever else is no letter.
std::size_t FirstLetter(std::string_view text, std::size_t at) {
  while (at < text.size() && static_cast<unsigned char>(text[at]) < 32) ++at;
  return at;
}

std::string Cell(std::string_view written, bool quoted) {
  std::string cell;
  for (std::size_t i = 0; i < written.size(); ++i) {
    const std::string_view pair = written.substr(i, 2);
    const bool breaks = pair == "\\n" || written[i] == '\r';
    cell += breaks ? '\n' : written[i];
    if (pair == "\\n" || (quoted && pair == "\"\"")) ++i;
  }
  return cell;
}

}  // namespace

std::optional<std::vector<std::string>> ReadRow(std::string_view text, std::size_t& at) {
  at = FirstLetter(text, at);
  if (at == text.size()) return std::nullopt;
  std::vector<std::string> cells;
  std::size_t start = at;
  bool quoted = false;
  const auto add = [&] { cells.push_back(Cell(text.substr(start, at - start), quoted)); };
  for (; quoted ? at < text.size() : !EndsLine(text, at); ++at) {
    if (text[at] == ',' && !quoted) {
      add();
      start = at + 1;
    } else if (text[at] == '"' && !quoted) {
      start = at + 1;
      quoted = !EndsLine(text, start);  // a mark that ends the line opens nothing
    } else if (text[at] == '"' && text.substr(at + 1, 1) == "\"") {
      ++at;
    } else if (text[at] == '"') {
      add();
      quoted = false;
      if (text.substr(at + 1, 1) == ",") ++at;
      // Else the cell counts once more, with what follows.
      if (text[at] == ',' || EndsLine(text, at + 1)) start = at + 1;
    }
  }
  if (quoted) return std::nullopt;
  if (start < at) add();
  at = std::min(at + 1, text.size());
  return cells;
}

std::vector<TableRow> ReadTable(std::string_view text) {
  std::vector<TableRow> rows;
  int line = 1;
  std::size_t at = 0, counted = 0;
  while ((at = FirstLetter(text, at)) < text.size()) {
    line += static_cast<int>(std::ranges::count(text.substr(counted, at - counted), '\n'));
    counted = at;
    auto cells = ReadRow(text, at);
    if (!cells || cells->empty()) throw Json::Fault(line, "a quotation mark is not closed");
    rows.push_back({line, std::move(*cells)});
  }
  return rows;
}

}  // namespace engine
