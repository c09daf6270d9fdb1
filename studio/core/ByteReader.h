// Reads tables and settings that are kept as plain text: rows of comma-separated fields, or lines of "key = value".
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/OrderedMap.h"

namespace studio {

// Keeps its room when it is cleared, so that reading a table takes memory once.
template <class T>
class GameBetterList {
 public:
  std::vector<T> buffer;  // as long as there is room; only the first entries are in use
  int size = 0;

  void Add(T item) {
    if (size == static_cast<int>(buffer.size())) AllocateMore();
    buffer[static_cast<std::size_t>(size++)] = std::move(item);
  }
  void Clear() { size = 0; }
  void AllocateMore() { buffer.resize(std::max<std::size_t>(buffer.size() * 2, 32)); }
  T& operator[](int index) { return buffer.at(static_cast<std::size_t>(index)); }
  const T& operator[](int index) const { return buffer.at(static_cast<std::size_t>(index)); }
};

class GameByteReader {
 public:
  explicit GameByteReader(std::string_view bytes) : buffer_(bytes) {}  // which outlive the reader

  bool canRead() const { return offset_ < buffer_.size(); }

  // Nothing at the end. Skipping empty lines also skips tabs and other control characters before the text.
  std::optional<std::string> ReadLine(bool skipEmptyLines = true);

  // All remaining lines of the form "key = value"; those that begin with "//" are remarks.
  engine::OrderedMap<std::string, std::string> ReadDictionary();

  // One row, which may go on over several lines within quotes; null when none is left. Every reader fills the same
  // list, so take out what is needed before the next call.
  const GameBetterList<std::string>* ReadCSV();

 private:
  std::string_view buffer_;
  std::size_t offset_ = 0;
  static GameBetterList<std::string> fields_;
};

}  // namespace studio
