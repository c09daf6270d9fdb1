#include "framework/data/ConfigModels.h"

#include "framework/data/Parse.h"

namespace framework {
namespace {

// Records of equal value keep their order.
template <class T, class Field>
std::vector<T> SortedBy(Field T::* field, const std::vector<T>& records) {
  std::vector<T> sorted;
  for (const T& record : records) sorted.insert(std::ranges::upper_bound(sorted, record.*field, {}, field), record);
  return sorted;
}

}  // namespace

std::string CategoryConfigData::ToLogString() const {
  return fmt::format(
      "CategoryConfigData: Id: {0}, Name: {1}, \n\tIndex: {2}\n\tRestrictions: {3},\n\tAssets: {4},\n\tProperties: {5}",
      id, name, index, ArrayString(restrictions), ArrayString(assets), ArrayString(properties));
}

std::string CollectibleConfigData::ToLogString() const {
  return fmt::format("CollectibleConfigData: Id:{0}, Name: {1}, Assets: {2}, Properties:{3}", id, name,
                     ArrayString(assets), ArrayString(properties));
}

std::string GeneralParameterConfigData::ToLogString() const {
  return fmt::format("GeneralParameterConfigData: Id:{0}, Type:{1}, Value:{2}, Description:{3}", id, type, value,
                     description);
}

std::string TextConfigData::ToLogString() const {
  return fmt::format("TextConfigData: Id:{0}, Key: {1}, Value: {2}, Lang:{3}", id, key, value, lang);
}

std::vector<CategoryConfigData> CategoryConfigModel::GetAllCategories() const {
  return SortedBy(&CategoryConfigData::index, _configs);
}

std::vector<CollectibleConfigData> CollectibleConfigModel::GetAllCollectible() const {
  return SortedBy(&CollectibleConfigData::id, _configs);
}

const std::string* GeneralParameterConfigModel::FindValue(const char* getter, std::string_view id,
                                                          const char* type) const {
  const GeneralParameterConfigData* found = FindById(_configs, id);
  if (!found) {
    CoreLogger::LogWarning(ClassName(), "{}: id=\"{}\" not found. Returning default value.", getter, id);
  } else if (found->type != type) {
    CoreLogger::LogWarning(ClassName(), "{}: called for id=\"{}\" that stored as type={}. Returning default value.",
                           getter, id, found->type);
  } else {
    return &found->value;
  }
  return nullptr;
}

std::string GeneralParameterConfigModel::GetString(std::string_view id, std::string defaultValue) const {
  const std::string* value = FindValue("GetString", id, "string");
  return value ? *value : defaultValue;
}

int GeneralParameterConfigModel::GetInt(std::string_view id, int defaultValue) const {
  const std::string* value = FindValue("GetInt", id, "int");
  return value ? ParseNumber<int>(*value).value_or(defaultValue) : defaultValue;
}

float GeneralParameterConfigModel::GetFloat(std::string_view id, float defaultValue) const {
  const std::string* value = FindValue("GetFloat", id, "float");
  return value ? ParseNumber<float>(*value).value_or(defaultValue) : defaultValue;
}

bool GeneralParameterConfigModel::GetBool(std::string_view id, bool defaultValue) const {
  const std::string* value = FindValue("GetBool", id, "bool");
  return value ? ParseBool(*value).value_or(defaultValue) : defaultValue;
}

std::string TextConfigModel::GetText(std::string_view key) const {
  for (const TextConfigData& text : _configs)
    if (text.key == key && text.lang == settings->Language()) return text.value;
  return {};
}

}  // namespace framework
