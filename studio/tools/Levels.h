// Amounts between bounds that are saved by a key, and levels that are read from them by a table.
//
//   const PavoNumericalLevelConfigData stars{.StartLevel = 1, .FullLevel = 5, .LevelIntervals = {10, 20, 30}};
//   stars.GetLevelByValue(35);  // level 3: the last length holds for all further levels
#pragma once

#include <limits>

#include "engine/data/OrderedMap.h"
#include "framework/data/Models.h"
#include "studio/Fwd.h"

namespace studio {

struct PavoNumericalData {
  int Value = 0, Min = 0, Max = 0;
  FIELDS(PavoNumericalData, Value, Min, Max)

  void Init(int amount, int min, int max);
  bool IsInfinity() const { return Value == infinite; }
  void SetInfinity() { Value = infinite; }
  bool IsSufficient(int amount) const { return Value >= amount; }
  // What was really added or taken away: less at a bound, all of it from an infinite amount.
  int Increase(int amount);
  int Decrease(int amount);

 private:
  static constexpr int infinite = std::numeric_limits<int>::max();
};

struct PavoNumericalLevelConfigData {
  int StartValue = 0;
  bool ValueIsRising = true;          // else levels follow falling values
  int StartLevel = 1, FullLevel = 1;  // levels may count down, too
  std::vector<int> LevelIntervals;    // the last repeats; one alone makes all equally long
  FIELDS(PavoNumericalLevelConfigData, StartValue, ValueIsRising, StartLevel, FullLevel, LevelIntervals)

  struct Level {
    int start = 0, length = 0;
  };
  Level GetLevelData(int level) const;
  int GetLevelByValue(int value) const;
  float GetLevelProgress(int value) const;  // within its level, from 0 to 1
  bool LevelIsFull(int value) const;
  bool LevelIsEmpty(int value) const { return Way(value, StartValue) < 0; }

 private:
  std::int64_t Way(int value, int from) const {
    return ValueIsRising ? std::int64_t{value} - from : std::int64_t{from} - value;
  }
  Level GetLevelDataByIndex(int index) const;
  int GetLevelIndexByValue(int value) const;
};

template <class State>  // a record with "OrderedMap<std::string, PavoNumericalData> dataDic"
class PavoNumericalStateModel : public framework::StateModel<State> {
 public:
  PavoNumericalData GetData(const std::string& key) const {
    const auto* data = this->_data.dataDic.Find(key);
    return data ? *data : PavoNumericalData();
  }
  void Init(const std::string& key, int amount, int min, int max) { this->_data.dataDic[key].Init(amount, min, max); }
  int Increase(const std::string& key, int amount) { return Saved(this->_data.dataDic[key].Increase(amount)); }
  int Decrease(const std::string& key, int amount) { return Saved(this->_data.dataDic[key].Decrease(amount)); }

 protected:
  using framework::StateModel<State>::Init;

 private:
  int Saved(int applied) {
    this->Save();
    return applied;
  }
};

}  // namespace studio
