// The game's numbers: one JSON file a table in streaming/GLD, one row a line. A table is read when somebody first asks
// for it; from then on it only answers questions.
//
//   Inject<Table<GLD_City>> cities;            // a row is a record that names its file
//   Inject<GLD_LevelsConfig> levels;           // a table with questions of its own is derived from Table<Row>
//   levels->GetLevelExp(3)
#pragma once

#include <algorithm>

#include "framework/kernel/GameApplication.h"
#include "studio/Fwd.h"

namespace studio {

// Fills a list of rows from a file. A missing or broken one leaves it empty, with an error in the log.
void ReadTable(framework::GameApplication& kernel, std::string_view name, void* rows, const engine::Type& type);

template <engine::Record Row>
class Table {
 public:
  void PostConstruct() { ReadTable(*kernel_, Row::file, &rows_, engine::typeOf<std::vector<Row>>); }

  const std::vector<Row>& Rows() const { return rows_; }

  // The first row whose field has this value, or null.
  template <class Value>
  const Row* Find(Value Row::* field, const std::type_identity_t<Value>& value) const {
    const auto found = std::ranges::find(rows_, value, field);
    return found == rows_.end() ? nullptr : &*found;
  }
  // Where the table ends, its last row counts for all that follows. Without a table: a row of defaults.
  template <class Value>
  const Row& FindOrLast(Value Row::* field, const std::type_identity_t<Value>& value) const {
    static const Row none;
    const Row* found = Find(field, value);
    return found ? *found : rows_.empty() ? none : rows_.back();
  }

 private:
  Inject<framework::GameApplication> kernel_;
  std::vector<Row> rows_;
};

}  // namespace studio
