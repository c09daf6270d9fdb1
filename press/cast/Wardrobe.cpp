#include "press/cast/Wardrobe.h"

#include <algorithm>

#include "press/cast/Fabric.h"

namespace press::cast {

using engine::Json;

static std::string LastPart(const std::string& path) {
  return path.substr(path.rfind('/') + 1);
}

Wardrobe::Wardrobe(const std::filesystem::path& content)
    : colours_(ReadJson(content / "cast/colours.json")),
      fabrics_(ReadJson(content / "cast/fabrics.json")),
      garments_(ReadJson(content / "cast/garments.json")) {
  for (const auto& file : FilesBelow(content / "resources/asset_config/category")) {
    const Json category = ReadJson(file);
    for (const Json& item : category["itemHolders"].Items())
      for (const Json& model : item["modelHolders"].Items()) {
        const std::string path = model["assetPath"].AsText(), name = LastPart(path);
        models_[name] = path;
        for (const Json& material : model["materialHolders"].Items())
          materials_[item["id"].AsText()].push_back(material["assetPath"].AsText());
        firstItems_.try_emplace(name, item["id"].AsText());
      }
  }
}

Wardrobe::Template Wardrobe::Dress(const std::string& model, const std::vector<Draft>& renderers) const {
  const auto path = models_.find(model);
  if (path == models_.end()) return {};
  const auto own = materials_.find(firstItems_.at(model));
  const bool rigid = model.ends_with("_rough");  // it lies on the table, nobody wears it
  Json children = Json::MakeList();
  for (const Draft& draft : renderers) {
    const int parts = draft.materials.empty() ? 1 : *std::ranges::max_element(draft.materials);
    Json materials = Json::MakeList();
    for (int part = 0; part < parts; ++part)
      if (own != materials_.end() && std::size_t(part) < own->second.size())
        materials.Add(Json(own->second[part]));
      else
        materials.Add(Json("cast/materials/" +
                           std::string(model == "head" || model == "body" ? draft.name
                                       : draft.name == "Hair"             ? "Hair"
                                                                          : "Cloth") +
                           "/mat_00" + std::to_string(part + 1)));
    const Json renderer = Json::MakeObject(
        {{"mesh", Json("cast/" + model + (renderers.size() > 1 ? '/' + draft.name : ""))}, {"materials", materials}});
    children.Add(Json::MakeObject(
        {{"name", Json(draft.name)},
         {"components", Json::MakeObject({{rigid ? "MeshRenderer" : "SkinnedMeshRenderer", renderer}})}}));
  }
  return {path->second, Json::MakeObject({{"name", Json(model)}, {"children", children}})};
}

std::string Wardrobe::Names() const {
  std::string names;
  for (const auto& [model, path] : models_) {
    names += path;
    if (const auto own = materials_.find(firstItems_.at(model)); own != materials_.end())
      for (const std::string& material : own->second) names += ' ' + material;
  }
  return names;
}

// Dresses may have a second colour, for the skirt.
Json Wardrobe::Material(const std::string& item, int number) const {
  const Json &colour = colours_[item], &zones = garments_[item.substr(0, item.rfind('_'))]["zones"];
  const bool skirt = std::ranges::any_of(std::initializer_list<const char*>{"hips", "hipsFront", "skirt"},
                                         [&](const char* zone) { return zones[zone].AsInteger() == number; });
  const auto& colours = colour["colours"].Items();
  Json material = FabricMaterial(fabrics_[colour["fabric"].AsText()]);
  Json values = material["values"];
  values.Set("_Color", colours[skirt && colours.size() > 1 ? 1 : 0]);
  material.Set("values", std::move(values));
  return material;
}

std::vector<Job> Wardrobe::MaterialJobs() const {
  std::vector<Job> jobs;
  for (const auto& [item, paths] : materials_) {
    if (colours_[item]["colours"].Items().empty())
      throw std::runtime_error("content/cast/colours.json has no colour for \"" + item + "\"");
    if (!fabrics_.Find(colours_[item]["fabric"].AsText()))
      throw std::runtime_error("content/cast/fabrics.json lacks the fabric of \"" + item + "\"");
    for (std::size_t i = 0; i < paths.size(); ++i)
      jobs.push_back(
          TextJob("resources/" + paths[i] + ".json", Material(item, int(i) + 1).Write(Json::Layout::Indented)));
  }
  for (const auto& [name, fabric] : fabrics_.Members())
    jobs.push_back(
        TextJob("resources/diy/fabric/fabric_" + name + ".json", FabricMaterial(fabric).Write(Json::Layout::Indented)));
  return jobs;
}

}  // namespace press::cast
