// An object tree described in content: a scene, a popup, a button. It is built once, asleep, and cloned from then on.
//
//   { "name": "Panel", "rect": {"anchor": "left", "size": [300, 600]}, "components": {"Picture": {"sprite":
//   "art/kit/panel"}},
//     "children": [ {"use": "kit/Button", "name": "Close", "components": {"Button": {"pressed": "Panel:Close"}}} ] }
//
// "use" starts from another template; members given beside it change it, and a child that has the name of one of its
// children changes that child. "position", "rotation" and "scale" place what has no "rect". A text where a field wants
// an object or component is its path from the root of the file; "." is the object itself, and the root goes by its
// name.
#pragma once

#include <memory>
#include <string>

#include "engine/data/Record.h"
#include "engine/object/SceneObject.h"

namespace engine {

class Template {
 public:
  // What is wrong goes into the reading; the rest of the tree stands all the same.
  Template(World& world, const Json& description, Reading& reading);

  SceneObject& Instantiate(SceneObject* parent, Stay stay = Stay::Local) const { return model_->Clone(parent, stay); }
  const SceneObject& Model() const { return *model_; }

 private:
  std::unique_ptr<SceneObject> model_;
};

// Loads templates from resources/<path>.json and scenes from scenes/<name>.json, with warnings for what is wrong.
void AddTemplateLoader(Assets& assets, World& world);
std::shared_ptr<Template> LoadScene(World& world, const std::string& name);

// Every fault in every scene and template of the data, as "file:line: what".
std::vector<std::string> CheckContent(World& world);

}  // namespace engine
