// A free store for small values in a state of the player, one for each type. What is absent is false, 0 or empty.
//
//   record->SetData("RateUsKey", today);
//   record->GetString("RateUsKey")
#pragma once

#include <concepts>

#include "framework/data/Models.h"
#include "game/Fwd.h"

namespace game {

struct SmallValues {
  engine::OrderedMap<std::string, std::string> stringKeyValueDic;
  engine::OrderedMap<std::string, int> intKeyValueDic;
  engine::OrderedMap<std::string, float> floatKeyValueDic;
  engine::OrderedMap<std::string, bool> boolKeyValueDic;
};

// The model of a state that has such a store. Each value is saved before the call returns.
template <std::derived_from<SmallValues> State>
class SmallValueModel : public framework::StateModel<State> {
 public:
  virtual void SaveState() { this->Save(); }

  void SetData(const std::string& key, std::same_as<bool> auto value) { Set(this->_data.boolKeyValueDic[key], value); }
  void SetData(const std::string& key, int value) { Set(this->_data.intKeyValueDic[key], value); }
  void SetData(const std::string& key, float value) { Set(this->_data.floatKeyValueDic[key], value); }
  void SetData(const std::string& key, std::string value) { Set(this->_data.stringKeyValueDic[key], std::move(value)); }
  bool GetBool(const std::string& key) const { return Get(this->_data.boolKeyValueDic, key); }
  int GetInt(const std::string& key) const { return Get(this->_data.intKeyValueDic, key); }
  float GetFloat(const std::string& key) const { return Get(this->_data.floatKeyValueDic, key); }
  std::string GetString(const std::string& key) const { return Get(this->_data.stringKeyValueDic, key); }
  bool HasKey(const std::string& key) const {  // of any type
    const SmallValues& values = this->_data;
    return values.boolKeyValueDic.Has(key) || values.intKeyValueDic.Has(key) || values.floatKeyValueDic.Has(key) ||
           values.stringKeyValueDic.Has(key);
  }

 protected:
  template <class Field, class Value>
  void Set(Field& field, Value&& value) {
    field = std::forward<Value>(value);
    SaveState();
  }

 private:
  template <class Value>
  static Value Get(const engine::OrderedMap<std::string, Value>& values, const std::string& key) {
    const Value* value = values.Find(key);
    return value ? *value : Value();
  }
};

}  // namespace game
