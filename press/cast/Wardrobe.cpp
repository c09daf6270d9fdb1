#include "press/cast/Wardrobe.h"

#include <algorithm>
#include <cstdlib>

#include "press/cast/Fabric.h"
#include "press/cast/Tailor.h"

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
        items_[name].push_back(item["id"].AsText());
        if (!item["spriteHolders"].Items().empty())
          icons_[item["id"].AsText()] = item["spriteHolders"].Items()[0]["assetPath"].AsText();
      }
  }
}

Wardrobe::Template Wardrobe::Dress(const std::string& model, const std::vector<Draft>& renderers) const {
  const auto path = models_.find(model);
  if (path == models_.end()) return {};
  const auto own = materials_.find(items_.at(model).front());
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
    if (const auto own = materials_.find(items_.at(model).front()); own != materials_.end())
      for (const std::string& material : own->second) names += ' ' + material;
    for (const std::string& item : items_.at(model))
      if (const auto icon = icons_.find(item); icon != icons_.end()) names += ' ' + icon->second;
  }
  return names;
}

// Dresses may have a second colour, for the skirt.
const Json& Wardrobe::Colour(const std::string& item, int number) const {
  const Json& zones = garments_[item.substr(0, item.rfind('_'))]["zones"];
  const bool skirt = std::ranges::any_of(std::initializer_list<const char*>{"hips", "hipsFront", "skirt"},
                                         [&](const char* zone) { return zones[zone].AsInteger() == number; });
  const auto& colours = colours_[item]["colours"].Items();
  return colours[skirt && colours.size() > 1 ? 1 : 0];
}

Json Wardrobe::Material(const std::string& item, int number) const {
  Json material = FabricMaterial(fabrics_[colours_[item]["fabric"].AsText()]);
  Json values = material["values"];
  values.Set("_Color", Colour(item, number));
  material.Set("values", std::move(values));
  return material;
}

static vec3 Rgb(const Json& text) {
  const auto value = std::strtoul(text.AsText().c_str() + 1, nullptr, 16);
  return vec3(value >> 16 & 255, value >> 8 & 255, value & 255) / 255.f;
}

std::vector<Wardrobe::Icon> Wardrobe::Icons(const std::string& model) const {
  std::vector<Icon> icons;
  const auto items = items_.find(model);
  if (items == items_.end()) return icons;
  for (const std::string& item : items->second) {
    const auto place = icons_.find(item);
    if (place == icons_.end()) continue;
    IconStyle style{{vec3(.78f, .82f, .95f)}};
    if (const Json* colour = colours_.Find(item)) {
      const Json& fabric = fabrics_[(*colour)["fabric"].AsText()];
      style = {{}, Number(fabric, "gloss", 0), Number(fabric, "sharp", 0), Number(fabric, "sheen", 0)};
      for (int number = 1; number <= 5; ++number) style.colours.push_back(Rgb(Colour(item, number)));
    }
    style.hair = item.starts_with("hair");
    style.one = item.starts_with("earring");
    style.turn = item.starts_with("shoes") || style.one ? 68 : item.starts_with("glasses") ? 24 : style.hair ? -28 : 0;
    icons.push_back({place->second, std::move(style)});
  }
  return icons;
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
