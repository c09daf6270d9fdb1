#include "studio/tools/Levels.h"

#include <algorithm>

namespace studio {

// ---------------------------------------------------------------- amounts

void PavoNumericalData::Init(int amount, int min, int max) {
  Min = min;
  Max = max;
  Value = std::clamp(amount, min, max);
}

bool PavoNumericalData::Change(int amount, std::int64_t room, int direction) {
  if (amount <= 0 || (!IsInfinity() && room <= 0)) return false;
  const int applied = IsInfinity() ? amount : static_cast<int>(std::min<std::int64_t>(room, amount));
  if (!IsInfinity()) Value += direction * applied;
  direction > 0 ? OnIncreased(applied) : OnDecreased(applied);
  return true;
}

void PavoNumericalLevelData::Init(int amount, int min, int max) {
  PavoNumericalData::Init(amount, min, max);
  UpdateLevel();
}

void PavoNumericalLevelData::SetLevelConfigData(std::shared_ptr<const PavoNumericalLevelConfigData> config) {
  m_LevelConfigData = std::move(config);
  UpdateLevel();
}

void PavoNumericalLevelData::UpdateLevel() {
  if (!m_LevelConfigData) return;
  level_ = m_LevelConfigData->GetLevelByValue(Value);
  progress_ = m_LevelConfigData->GetLevelProgress(Value);
}

// ---------------------------------------------------------------- levels

auto PavoNumericalLevelConfigData::After(std::int64_t way, int length) const -> Level {
  return {static_cast<int>(ValueIsRising ? StartValue + way : StartValue - way), length};
}

auto PavoNumericalLevelConfigData::GetLevelData(int level) const -> Level {
  level = std::clamp(level, std::min(StartLevel, FullLevel), std::max(StartLevel, FullLevel));
  return GetLevelDataByIndex(std::abs(level - StartLevel));
}

int PavoNumericalLevelConfigData::GetLevelByValue(int value) const {
  const int index = std::clamp(GetLevelIndexByValue(value), 0, std::abs(FullLevel - StartLevel));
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

int PavoNumericalLevelFixedIntervalConfigData::GetLevelIndexByValue(int value) const {
  return Interval == 0 ? 0 : static_cast<int>(Way(value, StartValue) / Interval);
}

auto PavoNumericalLevelNonFixedIntervalConfigData::GetLevelDataByIndex(int index) const -> Level {
  if (LevelIntervals.empty()) return {};
  const int count = static_cast<int>(LevelIntervals.size());
  std::int64_t way = 0;
  for (int i = 0; i < std::min(index, count); ++i) way += LevelIntervals[i];
  if (index > count) way += std::int64_t{index - count} * LevelIntervals.back();
  if (index < 0) way = std::int64_t{index} * LevelIntervals.front();
  return After(way, LevelIntervals[std::clamp(index, 0, count - 1)]);
}

int PavoNumericalLevelNonFixedIntervalConfigData::GetLevelIndexByValue(int value) const {
  if (LevelIntervals.empty()) return 0;
  const int first = LevelIntervals.front(), last = LevelIntervals.back();
  std::int64_t way = Way(value, StartValue);
  if (way < 0) return first > 0 ? static_cast<int>((way + 1 - first) / first) : 0;
  int index = 0;
  for (const int length : LevelIntervals) {
    if (way < length) return index;
    way -= length;
    ++index;
  }
  return last > 0 ? static_cast<int>(index + way / last) : index;
}

}  // namespace studio
