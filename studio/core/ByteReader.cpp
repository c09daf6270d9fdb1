#include "studio/core/ByteReader.h"

#include "engine/data/Table.h"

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

const GameBetterList<std::string>* GameByteReader::ReadCSV() {
  fields_.Clear();
  auto cells = engine::ReadRow(buffer_, offset_);
  if (!cells) return nullptr;
  for (std::string& cell : *cells) fields_.Add(std::move(cell));
  return &fields_;
}

}  // namespace studio
