// Amounts between bounds that are saved by a key, and levels that are read from them by a table.
//
//   const PavoNumericalLevelNonFixedIntervalConfigData stars({10, 20, 30}, 0, true, 1, 5);
//   stars.GetLevelByValue(35);  // level 3: the last length holds for all further levels
#pragma once

#include <limits>

#include "engine/data/OrderedMap.h"
#include "framework/data/Models.h"
#include "studio/Fwd.h"

namespace studio {

class PavoNumericalData {
 public:
  int Value = 0, Min = 0, Max = 0;
  FIELDS(PavoNumericalData, Value, Min, Max)

  virtual ~PavoNumericalData() = default;
  virtual void Init(int amount, int min, int max);
  bool IsInfinity() const { return Value == infinite; }
  void SetInfinity() { Value = infinite; }
  bool IsSufficient(int amount) const { return Value >= amount; }
  bool Increase(int amount) { return Change(amount, std::int64_t{Max} - Value, 1); }  // false when nothing came of it
  bool Decrease(int amount) { return Change(amount, std::int64_t{Value} - Min, -1); }

 protected:
  // Told what was really added or taken away: less at a bound, all of it from an infinite amount.
  virtual void OnIncreased(int applied) {}
  virtual void OnDecreased(int applied) {}

 private:
  static constexpr int infinite = std::numeric_limits<int>::max();
  bool Change(int amount, std::int64_t room, int direction);
};

// Where levels begin and how long they are. They follow rising or falling values, and their numbers may count down.
class PavoNumericalLevelConfigData {
 public:
  struct Level {
    int start = 0, length = 0;
  };
  int StartValue = 0;
  bool ValueIsRising = true;
  int StartLevel = 1, FullLevel = 1;
  FIELDS(PavoNumericalLevelConfigData, StartValue, ValueIsRising, StartLevel, FullLevel)

  virtual ~PavoNumericalLevelConfigData() = default;
  Level GetLevelData(int level) const;
  int GetLevelByValue(int value) const;
  float GetLevelProgress(int value) const;  // within its level, from 0 to 1
  bool LevelIsFull(int value) const;
  bool LevelIsEmpty(int value) const { return Way(value, StartValue) < 0; }

  // Levels by their place in the row, from 0; before and behind it they go on.
  virtual Level GetLevelDataByIndex(int index) const = 0;
  virtual int GetLevelIndexByValue(int value) const = 0;

 protected:
  PavoNumericalLevelConfigData() = default;
  PavoNumericalLevelConfigData(int startValue, bool valueRising, int startLevel, int fullLevel)
      : StartValue(startValue), ValueIsRising(valueRising), StartLevel(startLevel), FullLevel(fullLevel) {}
  std::int64_t Way(int value, int from) const {
    return ValueIsRising ? std::int64_t{value} - from : std::int64_t{from} - value;
  }
  Level After(std::int64_t way, int length) const;
};

class PavoNumericalLevelFixedIntervalConfigData : public PavoNumericalLevelConfigData {
 public:
  int Interval = 0;
  FIELDS_AFTER(PavoNumericalLevelConfigData, PavoNumericalLevelFixedIntervalConfigData, Interval)

  PavoNumericalLevelFixedIntervalConfigData() = default;
  PavoNumericalLevelFixedIntervalConfigData(int interval, int startValue, bool valueRising, int startLevel,
                                            int fullLevel)
      : PavoNumericalLevelConfigData(startValue, valueRising, startLevel, fullLevel), Interval(interval) {}
  Level GetLevelDataByIndex(int index) const override { return After(std::int64_t{index} * Interval, Interval); }
  int GetLevelIndexByValue(int value) const override;
};

class PavoNumericalLevelNonFixedIntervalConfigData : public PavoNumericalLevelConfigData {
 public:
  std::vector<int> LevelIntervals;  // the first holds for all before it too, the last for all behind it
  FIELDS_AFTER(PavoNumericalLevelConfigData, PavoNumericalLevelNonFixedIntervalConfigData, LevelIntervals)

  PavoNumericalLevelNonFixedIntervalConfigData() = default;
  PavoNumericalLevelNonFixedIntervalConfigData(std::vector<int> intervals, int startValue, bool valueRising,
                                               int startLevel, int fullLevel)
      : PavoNumericalLevelConfigData(startValue, valueRising, startLevel, fullLevel),
        LevelIntervals(std::move(intervals)) {}
  Level GetLevelDataByIndex(int index) const override;
  int GetLevelIndexByValue(int value) const override;
};

// An amount that knows its level.
class PavoNumericalLevelData : public PavoNumericalData {
 public:
  FIELDS_AFTER(PavoNumericalData, PavoNumericalLevelData)

  const PavoNumericalLevelConfigData* LevelConfigData() const { return m_LevelConfigData.get(); }
  void SetLevelConfigData(std::shared_ptr<const PavoNumericalLevelConfigData> config);
  int CurrLevel() const { return level_; }
  float CurrLevelProgress() const { return progress_; }

  void Init(int amount, int min, int max) override;
  void UpdateLevel();

 protected:
  void OnIncreased(int) override { UpdateLevel(); }
  void OnDecreased(int) override { UpdateLevel(); }

 private:
  std::shared_ptr<const PavoNumericalLevelConfigData> m_LevelConfigData;
  int level_ = 0;
  float progress_ = 0;
};

// A record of amounts by key; who inherits from it names the state.
template <class Data>
struct PavoNumericalStateData {
  engine::OrderedMap<std::string, Data> dataDic;
  FIELDS(PavoNumericalStateData, dataDic)
};

template <class State, class Data>
class PavoNumericalStateModel : public framework::StateModel<State> {
 public:
  Data& GetData(const std::string& key) { return this->_data.dataDic[key]; }  // has no room until Init gives it some
  int GetValue(const std::string& key) { return GetData(key).Value; }
  bool IsInfinity(const std::string& key) { return GetData(key).IsInfinity(); }
  bool IsSufficient(const std::string& key, int amount) { return GetData(key).IsSufficient(amount); }
  void SetInfinity(const std::string& key) { GetData(key).SetInfinity(), this->Save(); }
  void Init(const std::string& key, int amount, int min, int max) { GetData(key).Init(amount, min, max); }
  bool Increase(const std::string& key, int amount) { return Saved(GetData(key).Increase(amount)); }
  bool Decrease(const std::string& key, int amount) { return Saved(GetData(key).Decrease(amount)); }

 protected:
  using framework::StateModel<State>::Init;

 private:
  bool Saved(bool changed) {
    this->Save();
    return changed;
  }
};

// An amount that knows what ever came in and went out.
class PavoCurrencyData : public PavoNumericalData {
 public:
  int TotalIncome = 0, TotalSpending = 0;
  FIELDS_AFTER(PavoNumericalData, PavoCurrencyData, TotalIncome, TotalSpending)

  void Init(int amount, int min, int max) override {
    PavoNumericalData::Init(amount, min, max);
    TotalIncome = TotalSpending = 0;
  }

 protected:
  void OnIncreased(int applied) override { TotalIncome += applied; }
  void OnDecreased(int applied) override { TotalSpending += applied; }
};

struct PavoCurrencyStateData : PavoNumericalStateData<PavoCurrencyData> {
  static constexpr std::string_view GetStateName() { return "pavoCurrencyState"; }
};

class PavoCurrencyStateModel : public PavoNumericalStateModel<PavoCurrencyStateData, PavoCurrencyData> {
 public:
  int GetTotalIncome(const std::string& key) { return GetData(key).TotalIncome; }
  int GetTotalSpending(const std::string& key) { return GetData(key).TotalSpending; }
};

}  // namespace studio
