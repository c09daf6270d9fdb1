#include "framework/data/Elements.h"

#include <limits>

#include "engine/device/Log.h"
#include "framework/data/Parse.h"

namespace framework {
namespace {

bool CanChangeBy(const GameElementData& element, const GameElementData& amount) {
  if (element.type != amount.type) return engine::Error("Tried to modify GameElementData of different types."), false;
  if (amount.value < 0) return engine::Error("Value cannot be negative"), false;
  return true;
}

std::string& PropertyValue(std::vector<GenericPropertyData>& list, std::string_view id, PropertyType type,
                           std::string_view defaultValue) {
  return list[static_cast<std::size_t>(GetIndexOrCreate(list, id, type, defaultValue))].value;
}

}  // namespace

int Plus(std::int64_t amount, std::int64_t more) {
  using Limits = std::numeric_limits<int>;
  return static_cast<int>(std::clamp<std::int64_t>(amount + more, Limits::min(), Limits::max()));
}

GameElementData& GameElementData::operator+=(const GameElementData& more) {
  if (CanChangeBy(*this, more)) value = Plus(value, more.value);
  return *this;
}

GameElementData& GameElementData::operator-=(const GameElementData& less) {
  if (!CanChangeBy(*this, less)) return *this;
  if (value < less.value) {
    engine::Error("Not enough {} of type {}", key, engine::NameOf(type));
  } else {
    value -= less.value;
  }
  return *this;
}

std::string GameElementData::ToString() const {
  return fmt::format("[GameElementData: Type={}, Key={}, Value = {}]", engine::NameOf(type), key, value);
}

void Increase(std::vector<GameElementData>& list, const GameElementData& amount) {
  if (const auto found = std::ranges::find(list, amount); found != list.end()) {
    found->value = Plus(found->value, amount.value);
    engine::Log("<color=yellow>GameElementListExtensions</color> {}", amount.value);
  } else {
    list.push_back(amount);
    engine::Log("<color=yellow>GameElementListExtensions - first</color> {}", amount.value);
  }
}

void Set(std::vector<GameElementData>& list, const GameElementData& amount) {
  if (const auto found = std::ranges::find(list, amount); found != list.end()) {
    found->value = amount.value;
  } else {
    list.push_back(amount);
  }
}

int GetIndex(const std::vector<GameElementData>& list, std::string_view key) {
  const auto found = std::ranges::find(list, key, &GameElementData::key);
  return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

std::string GenericPropertyData::ToString() const {
  return fmt::format("[GenericPropertyData: Id={}, Type={}, Value={}]", id, engine::NameOf(type), value);
}

int GetIndexOrCreate(std::vector<GenericPropertyData>& list, std::string_view id, PropertyType type,
                     std::string_view defaultValue) {
  const auto found = std::ranges::find(list, id, &GenericPropertyData::id);
  const auto index = static_cast<int>(found - list.begin());
  if (found == list.end()) list.push_back({std::string(id), type, std::string(defaultValue)});
  return index;
}

bool GetBoolProperty(std::vector<GenericPropertyData>& list, std::string_view id) {
  return PropertyValue(list, id, PropertyType::Bool, "False") == "true";
}

float GetIntProperty(std::vector<GenericPropertyData>& list, std::string_view id) {
  return ParseNumber<float>(PropertyValue(list, id, PropertyType::Int, "0")).value_or(0);
}

float GetFloatProperty(std::vector<GenericPropertyData>& list, std::string_view id) {
  return ParseNumber<float>(PropertyValue(list, id, PropertyType::Float, "0")).value_or(0);
}

std::string GetStringProperty(std::vector<GenericPropertyData>& list, std::string_view id) {
  return PropertyValue(list, id, PropertyType::String, "");
}

void SetProperty(std::vector<GenericPropertyData>& list, std::string_view id, bool value) {
  SetProperty(list, id, PropertyType::Bool, value ? "true" : "false");
}

void SetProperty(std::vector<GenericPropertyData>& list, std::string_view id, PropertyType type,
                 std::string_view value) {
  PropertyValue(list, id, type, value) = value;
}

std::string AssetData::ToString() const {
  return fmt::format("[AssetData: Id={}, Type={}, Value={}]", id, engine::NameOf(assetType), value);
}

}  // namespace framework
