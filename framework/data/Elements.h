// Small records that many others are made of: amounts of what the game counts, typed properties and references to
// assets, with what is done to lists of them.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Record.h"

namespace framework {

enum class GameElementType { Currency, Item, State };
enum class PropertyType { Bool, Float, Image, Int, Template, String };
enum class AssetType { Image, Template, String, ServerImage };
ENUM_NAMES(GameElementType, Currency, Item, State)
ENUM_NAMES(PropertyType, Bool, Float, Image, Int, Template, String)
ENUM_NAMES(AssetType, Image, Template, String, ServerImage)

int Plus(std::int64_t amount, std::int64_t more);  // at the largest number there is it stops

struct GameElementData {
  GameElementType type = GameElementType::Currency;
  std::string key;  // a currency, the id of an item or the key of a state
  int value = 0;
  FIELDS(GameElementData, type, key, value)

  template <class Currency>
  static GameElementData CreateCurrency(Currency currency, int value) {
    return {GameElementType::Currency, engine::NameOf(currency), value};
  }
  static GameElementData CreateItem(std::string key, int value) {
    return {GameElementType::Item, std::move(key), value};
  }
  static GameElementData CreateState(std::string key, int value) {
    return {GameElementType::State, std::move(key), value};
  }

  bool operator==(const GameElementData& other) const {
    return type == other.type && key == other.key;
  }  // of any amount
  // Refused with an error in the log: another type, a negative amount, taking more than there is.
  GameElementData& operator+=(const GameElementData& more);
  GameElementData& operator-=(const GameElementData& less);
  std::string ToString() const;
};

void Increase(std::vector<GameElementData>& list, const GameElementData& amount);
void Set(std::vector<GameElementData>& list, const GameElementData& amount);
int GetIndex(const std::vector<GameElementData>& list, std::string_view key);  // of any type; -1 when there is none
inline int GetIndex(const std::vector<GameElementData>& list, const GameElementData& element) {
  return GetIndex(list, element.key);
}

struct GenericPropertyData {
  std::string id;
  PropertyType type = PropertyType::Bool;
  std::string value;
  FIELDS(GenericPropertyData, id, type, value)
  std::string ToString() const;
};

// Who asks for a property that is not there creates it.
int GetIndexOrCreate(std::vector<GenericPropertyData>& list, std::string_view id, PropertyType type,
                     std::string_view defaultValue);
bool GetBoolProperty(std::vector<GenericPropertyData>& list, std::string_view id);
float GetIntProperty(std::vector<GenericPropertyData>& list, std::string_view id);
float GetFloatProperty(std::vector<GenericPropertyData>& list, std::string_view id);
std::string GetStringProperty(std::vector<GenericPropertyData>& list, std::string_view id);
inline std::string GetImageProperty(std::vector<GenericPropertyData>& list, std::string_view id) {
  return GetStringProperty(list, id);
}
void SetProperty(std::vector<GenericPropertyData>& list, std::string_view id, bool value);
void SetProperty(std::vector<GenericPropertyData>& list, std::string_view id, PropertyType type,
                 std::string_view value);

struct AssetData {
  std::string id;
  AssetType assetType = AssetType::Image;
  std::string value;  // a path, a text or an address
  FIELDS(AssetData, id, assetType, value)
  std::string ToString() const;
};

}  // namespace framework
