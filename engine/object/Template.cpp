#include "engine/object/Template.h"

#include <algorithm>
#include <filesystem>

#include "engine/assets/Assets.h"
#include "engine/device/Log.h"
#include "engine/frame/World.h"

namespace engine {

class TemplateReader {
 public:
  TemplateReader(World& world, Reading& reading) : world_(world), reading_(reading) {}

  std::unique_ptr<SceneObject> Read(const Json& description) {
    std::unique_ptr<SceneObject> root = Begin(description);
    Fill(*root, description);
    root->SettlePanes();
    Follow(*root);
    return root;
  }

 private:
  // An empty object, or a copy of what it starts from.
  std::unique_ptr<SceneObject> Begin(const Json& description) {
    const Json& use = description["use"];
    std::shared_ptr<Template> from = use.IsText() ? world_.assets->Find<Template>(use.AsText()) : nullptr;
    if (!use.IsNull() && !from) reading_.Report(use, "there is no template \"" + use.AsText() + "\"");
    return from ? from->Model().CopyAsleep() : std::make_unique<SceneObject>(world_, "Object");
  }

  void Fill(SceneObject& object, const Json& description) {
    if (!ExpectObject(description, reading_)) return;
    for (const auto& [key, value] : description.Members()) {
      if (key == "use") continue;
      if (key == "name") {
        engine::Read(object.name_, value, reading_);
      } else if (key == "tag") {
        engine::Read(object.tag_, value, reading_);
      } else if (key == "active") {
        engine::Read(object.selfActive_, value, reading_);
      } else if (key == "outlives") {
        engine::Read(object.outlives_, value, reading_);
      } else if (key == "layer") {
        ReadLayer(object, value);
      } else if (key == "rect") {
        if (!object.GetPane()) object.AddPane().SetAnchoredPosition({0, 0});
        object.AddPane().ReadFrom(value, reading_);
      } else if (key == "position") {
        ReadVector(value, object.transform.LocalPosition(), [&](auto at) { object.transform.SetLocalPosition(at); });
      } else if (key == "rotation") {
        ReadVector(value, object.transform.LocalEuler(), [&](auto at) { object.transform.SetLocalEuler(at); });
      } else if (key == "scale") {
        ReadVector(value, object.transform.LocalScale(), [&](auto at) { object.transform.SetLocalScale(at); });
      } else if (key == "components") {
        ReadComponents(object, value);
      } else if (key == "children") {
        ReadChildren(object, value);
      } else {
        reading_.Report(value, "unknown key \"" + key + "\"");
      }
    }
  }

  template <class Set>
  void ReadVector(const Json& from, glm::vec3 value, Set set) {
    engine::Read(value, from, reading_);
    set(value);
  }

  void ReadLayer(SceneObject& object, const Json& from) {
    const int layer = from.IsText() ? world_.LayerNamed(from.AsText()) : static_cast<int>(from.AsInteger());
    if (layer < 0 || layer > 31) {
      reading_.Report(from, "expected the name or number of a layer");
    } else {
      object.SetLayerOfAll(layer);
    }
  }

  void ReadComponents(SceneObject& object, const Json& from) {
    if (!ExpectObject(from, reading_)) return;
    for (const auto& [name, fields] : from.Members()) {
      const ComponentType* type = world_.types.Find(name);
      if (!type) {
        reading_.Report(fields, "unknown component \"" + name + "\"");
      } else if (fields.IsList()) {  // several of one type
        for (const Json& each : fields.Items()) ReadComponent(object, *type, nullptr, each);
      } else if (fields.IsNull()) {  // not this one of what it starts from
        std::erase_if(object.components_, [&](const auto& component) { return world_.types.Of(*component) == type; });
      } else {
        const auto known = std::ranges::find_if(
            object.components_, [&](const auto& component) { return world_.types.Of(*component) == type; });
        ReadComponent(object, *type, known == object.components_.end() ? nullptr : known->get(), fields);
      }
    }
  }

  void ReadComponent(SceneObject& object, const ComponentType& type, Component* component, const Json& from) {
    if (!component) {
      std::unique_ptr<Component> made = type.make();
      component = made.get();
      object.Join(std::move(made));
    }
    if (const Json* enabled = from.Find("enabled")) component->SetEnabled(enabled->AsBool());
    reading_.self = &object;
    Json own = Json::MakeObject();
    for (const auto& [key, value] : from.Members())
      if (key != "enabled") own.Set(key, value);
    ReadFields(type.address(*component), type.fields, own, reading_);
  }

  void ReadChildren(SceneObject& object, const Json& from) {
    if (!ExpectList(from, reading_)) return;
    for (const Json& description : from.Items()) {
      SceneObject* child = description["use"].IsNull() ? object.At(description["name"].AsText()) : nullptr;
      if (!child || child == &object) {
        std::unique_ptr<SceneObject> made = Begin(description);
        child = made.get();
        if (description["use"].IsNull()) child->layer_ = object.layer_;
        object.Attach(std::move(made));
      }
      Fill(*child, description);
    }
  }

  void Follow(SceneObject& root) {
    for (const Reading::Link& link : reading_.links) {
      SceneObject* object = link.path == "." ? link.self : link.path == root.Name() ? &root : root.At(link.path);
      if (!object) {
        reading_.problems.push_back({link.line, "there is no object \"" + link.path + "\" in this file"});
      } else if (!link.accept(*object)) {
        reading_.problems.push_back({link.line, "the object \"" + link.path + "\" has not what is wanted here"});
      }
    }
    reading_.links.clear();
  }

  World& world_;
  Reading& reading_;
};

Template::Template(World& world, const Json& description, Reading& reading)
    : model_(TemplateReader(world, reading).Read(description)) {}

namespace {

std::shared_ptr<Template> ReadTemplate(World& world, const std::string& file, std::vector<std::string>& faults) {
  const auto text = world.assets->ReadFile(file);
  if (!text) return nullptr;
  Reading reading;
  reading.unknownKeys = true;
  reading.assets = world.assets;
  std::shared_ptr<Template> made;
  try {
    made = std::make_shared<Template>(world, Json::Parse(*text), reading);
  } catch (const Json::Fault& fault) {
    reading.problems.push_back({fault.line, fault.what()});
  } catch (const std::exception& fault) {  // a component that cannot be made
    reading.problems.push_back({0, fault.what()});
  }
  for (const auto& [line, what] : reading.problems) faults.push_back(fmt::format("{}:{}: {}", file, line, what));
  return made;
}

std::shared_ptr<Template> LoadTemplate(World& world, const std::string& file) {
  std::vector<std::string> faults;
  auto made = ReadTemplate(world, file, faults);
  for (const std::string& fault : faults) Warn("{}", fault);
  return made;
}

// Templates are told from other JSON among the resources by what they say.
bool IsTemplate(const Json& json) {
  return json["components"].IsObject() || json["children"].IsList() || json["use"].IsText();
}

}  // namespace

void AddTemplateLoader(Assets& assets, World& world) {
  assets.AddLoader<Template>(
      [&world](const std::string& path) { return LoadTemplate(world, "resources/" + path + ".json"); });
}

std::shared_ptr<Template> LoadScene(World& world, const std::string& name) {
  return LoadTemplate(world, "scenes/" + name + ".json");
}

std::vector<std::string> CheckContent(World& world) {
  std::vector<std::string> faults, files;
  for (const std::string& path : world.assets->List("", ".json")) {
    const std::string file = "resources/" + path + ".json";
    try {
      if (IsTemplate(Json::Parse(world.assets->ReadFile(file).value_or("")))) files.push_back(file);
    } catch (const Json::Fault& fault) {
      faults.push_back(fmt::format("{}:{}: {}", file, fault.line, fault.what()));
    }
  }
  std::error_code none;
  for (const auto& entry : std::filesystem::directory_iterator(world.assets->Folder() / "scenes", none))
    files.push_back("scenes/" + entry.path().filename().string());
  std::ranges::sort(files);
  for (const std::string& file : files) ReadTemplate(world, file, faults);
  return faults;
}

}  // namespace engine
