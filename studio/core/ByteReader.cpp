#include "studio/core/ByteReader.h"

namespace studio {
namespace {

void Replace(std::string& text, std::string_view what, std::string_view by) {
  for (std::size_t at = 0; (at = text.find(what, at)) != text.npos; at += by.size()) text.replace(at, what.size(), by);
}

std::string Trimmed(std::string_view text) {
  constexpr std::string_view blanks = " \t\v\f\r\n";
  const std::size_t first = text.find_first_not_of(blanks);
  return first == text.npos ? "" : std::string(text.substr(first, text.find_last_not_of(blanks) + 1 - first));
}

}  // namespace

GameBetterList<std::string> GameByteReader::fields_;

std::optional<std::string> GameByteReader::ReadLine(bool skipEmptyLines) {
  while (skipEmptyLines && canRead() && static_cast<unsigned char>(buffer_[offset_]) < 32) ++offset_;
  if (!canRead()) {
    offset_ = buffer_.size();
    return std::nullopt;
  }
  const std::size_t start = offset_, end = std::min(buffer_.find_first_of("\r\n", start), buffer_.size());
  offset_ = end + 1;
  return std::string(buffer_.substr(start, end - start));
}

engine::OrderedMap<std::string, std::string> GameByteReader::ReadDictionary() {
  engine::OrderedMap<std::string, std::string> pairs;
  while (const auto line = ReadLine()) {
    if (line->starts_with("//")) continue;
    // Empty parts do not count, so "=d" and "c=" are no pairs.
    const std::size_t key = std::min(line->find_first_not_of('='), line->size());
    const std::size_t sign = line->find('=', key);
    if (sign == line->npos) continue;
    const std::size_t rest = line->find_first_not_of('=', sign);
    if (rest == line->npos) continue;
    std::string value = Trimmed(std::string_view(*line).substr(rest));
    Replace(value, "\\n", "\n");
    pairs[Trimmed(std::string_view(*line).substr(key, sign - key))] = value;
  }
  return pairs;
}

// Adds the fields of the row from the start on. True when the row is complete; else a quoted field goes on.
bool GameByteReader::ReadFields(std::string& row, std::size_t& start, bool& quoted) {
  const auto add = [&](std::size_t end) {
    std::string field = row.substr(start, end - start);
    if (quoted) Replace(field, "\"\"", "\"");
    fields_.Add(std::move(field));
  };
  for (std::size_t i = start; i < row.size(); ++i) {
    if (row[i] == ',' && !quoted) {
      add(i);
      start = i + 1;
    } else if (row[i] == '"' && !quoted) {
      start = i + 1;
      quoted = true;
    } else if (row[i] == '"') {
      if (i + 1 == row.size()) return add(i), true;
      if (row[i + 1] == '"') {
        ++i;
        continue;
      }
      add(i);
      quoted = false;
      if (row[i + 1] == ',') start = ++i + 1;
    }
  }
  if (start < row.size()) {
    if (quoted) return false;
    add(row.size());
  }
  return true;
}

const GameBetterList<std::string>* GameByteReader::ReadCSV() {
  fields_.Clear();
  std::string row;
  std::size_t start = 0;
  bool quoted = false;
  while (canRead()) {
    std::optional<std::string> line = ReadLine(!quoted);
    if (!line) return nullptr;
    Replace(*line, "\\n", "\n");
    row = quoted ? row + "\n" + *line : *line;
    if (ReadFields(row, start, quoted)) return &fields_;
  }
  return nullptr;
}

}  // namespace studio
