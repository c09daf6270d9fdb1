#include "studio/tools/Levels.h"

#include <algorithm>

namespace studio {

void PavoNumericalData::Init(int amount, int min, int max) {
  Min = min;
  Max = max;
  Value = std::clamp(amount, min, max);
}

int PavoNumericalData::Increase(int amount) {
  if (amount <= 0 || IsInfinity()) return std::max(amount, 0);
  const auto applied = static_cast<int>(std::clamp<std::int64_t>(std::int64_t{Max} - Value, 0, amount));
  Value += applied;
  return applied;
}

int PavoNumericalData::Decrease(int amount) {
  if (amount <= 0 || IsInfinity()) return std::max(amount, 0);
  const auto applied = static_cast<int>(std::clamp<std::int64_t>(std::int64_t{Value} - Min, 0, amount));
  Value -= applied;
  return applied;
}

auto PavoNumericalLevelConfigData::GetLevelDataByIndex(int index) const -> Level {
  if (LevelIntervals.empty()) return {};
  const int count = static_cast<int>(LevelIntervals.size());
  std::int64_t way = 0;
  for (int i = 0; i < std::min(index, count); ++i) way += LevelIntervals[i];
  if (index > count) way += std::int64_t{index - count} * LevelIntervals.back();
  if (index < 0) way = std::int64_t{index} * LevelIntervals.front();
  return {static_cast<int>(ValueIsRising ? StartValue + way : StartValue - way),
          LevelIntervals[std::clamp(index, 0, count - 1)]};
}

int PavoNumericalLevelConfigData::GetLevelIndexByValue(int value) const {
  std::int64_t way = Way(value, StartValue);
  if (way < 0 || LevelIntervals.empty()) return 0;  // below the first level it counts as there
  int index = 0;
  for (const int length : LevelIntervals) {
    if (way < length) return index;
    way -= length;
    ++index;
  }
  const int last = LevelIntervals.back();
  return last > 0 ? static_cast<int>(index + way / last) : index;
}

auto PavoNumericalLevelConfigData::GetLevelData(int level) const -> Level {
  level = std::clamp(level, std::min(StartLevel, FullLevel), std::max(StartLevel, FullLevel));
  return GetLevelDataByIndex(std::abs(level - StartLevel));
}

int PavoNumericalLevelConfigData::GetLevelByValue(int value) const {
  const int index = std::min(GetLevelIndexByValue(value), std::abs(FullLevel - StartLevel));
  return StartLevel < FullLevel ? StartLevel + index : StartLevel - index;
}

float PavoNumericalLevelConfigData::GetLevelProgress(int value) const {
  const Level level = GetLevelData(GetLevelByValue(value));
  if (level.length <= 0) return 0;
  return std::clamp(static_cast<float>(Way(value, level.start)) / static_cast<float>(level.length), 0.f, 1.f);
}

bool PavoNumericalLevelConfigData::LevelIsFull(int value) const {
  const Level last = GetLevelData(FullLevel);
  return Way(value, last.start) >= last.length;
}

}  // namespace studio
