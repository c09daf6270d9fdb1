#include "framework/data/ConfigModels.h"

#include "framework/data/Parse.h"
#include "framework/data/Sorted.h"

namespace framework {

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
