#include "studio/core/Load.h"

#include "engine/frame/World.h"

namespace studio::PavoLoad {

SceneObject* Instantiate(World& world, const std::string& path, SceneObject* parent, engine::Stay stay) {
  const auto content = path.empty() ? nullptr : ResourceManager::Of(world).Load<engine::Template>(path);
  return content ? &content->Instantiate(parent, stay) : nullptr;
}

SceneObject& InstantiateOrCreate(World& world, const std::string& path, SceneObject* parent, engine::Stay stay) {
  if (SceneObject* made = Instantiate(world, path, parent, stay)) return *made;
  return parent ? parent->AddChild("Object") : world.AddObject("Object");
}

}  // namespace studio::PavoLoad
