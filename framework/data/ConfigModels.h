// The general tables that come with every game: categories, collectibles, parameters and texts by language. An id that
// no record has answers with nothing.
#pragma once

#include "framework/data/Elements.h"
#include "framework/data/Models.h"
#include "framework/data/StateModels.h"

namespace framework {

struct CategoryConfigData {
  static constexpr std::string_view GetTableName() { return "category_config"; }
  const std::string& GetId() const { return id; }

  std::string id, name;
  std::vector<GameElementData> restrictions;
  std::vector<AssetData> assets;
  std::vector<GenericPropertyData> properties;
  int index = 0;
  FIELDS(CategoryConfigData, id, name, restrictions, assets, properties, index)
};

class CategoryConfigModel : public ConfigModel<CategoryConfigData> {
 public:
  std::string GetName(std::string_view id) const { return Find(id).name; }
  int GetIndex(std::string_view id) const { return Find(id).index; }
  const std::vector<GameElementData>& GetRestrictions(std::string_view id) const { return Find(id).restrictions; }
  const std::vector<AssetData>& GetAssets(std::string_view id) const { return Find(id).assets; }
  std::vector<CategoryConfigData> GetAllCategories() const;  // by their index
};

struct CollectibleConfigData {
  static constexpr std::string_view GetTableName() { return "collectible_config"; }
  const std::string& GetId() const { return id; }

  std::string id, name;
  std::vector<AssetData> assets;
  std::vector<GenericPropertyData> properties;
  FIELDS(CollectibleConfigData, id, name, assets, properties)
};

class CollectibleConfigModel : public ConfigModel<CollectibleConfigData> {
 public:
  std::string GetName(std::string_view id) const { return Find(id).name; }
  const std::vector<AssetData>& GetAssets(std::string_view id) const { return Find(id).assets; }
  const std::vector<GenericPropertyData>& GetProperies(std::string_view id) const { return Find(id).properties; }
  std::vector<CollectibleConfigData> GetAllCollectible() const;  // by their ids
};

struct GeneralParameterConfigData {
  static constexpr std::string_view GetTableName() { return "general_parameter_config"; }
  const std::string& GetId() const { return id; }

  std::string id;
  std::string type;  // "string", "int", "float" or "bool"
  std::string value, description;
  FIELDS(GeneralParameterConfigData, id, type, value, description)
};

// A parameter that is missing or of another type is told in the log, and the default serves.
class GeneralParameterConfigModel : public ConfigModel<GeneralParameterConfigData> {
 public:
  std::string GetString(std::string_view id, std::string defaultValue) const;
  int GetInt(std::string_view id, int defaultValue) const;
  float GetFloat(std::string_view id, float defaultValue) const;
  bool GetBool(std::string_view id, bool defaultValue) const;

 private:
  const std::string* FindValue(const char* getter, std::string_view id, const char* type) const;
};

struct TextConfigData {
  static constexpr std::string_view GetTableName() { return "text_config"; }
  const std::string& GetId() const { return id; }

  std::string id, key, value, lang;
  FIELDS(TextConfigData, id, key, value, lang)
};

class TextConfigModel : public ConfigModel<TextConfigData> {
 public:
  std::string GetText(std::string_view key) const;  // in the player's language

 private:
  Inject<SettingsStateModel> settings;
};

}  // namespace framework
