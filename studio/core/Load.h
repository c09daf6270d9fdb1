// Objects made of templates, by path. They come through the resource manager, which knows what lies in which bundle.
// How an object keeps its pose under a new parent, and getting or adding components, is the engine's own: see
// SceneObject.
#pragma once

#include "engine/device/Log.h"
#include "engine/object/Template.h"
#include "studio/core/Resources.h"

namespace studio::PavoLoad {

// Null when there is no such template.
SceneObject* Instantiate(World& world, const std::string& path, SceneObject* parent, engine::Stay stay);
template <class T>
T* Instantiate(World& world, const std::string& path, SceneObject* parent, engine::Stay stay) {
  SceneObject* made = Instantiate(world, path, parent, stay);
  return made ? made->Get<T>() : nullptr;
}

// An empty object in place of a template that is missing.
SceneObject& InstantiateOrCreate(World& world, const std::string& path, SceneObject* parent, engine::Stay stay);
template <class T>
T& InstantiateOrCreate(World& world, const std::string& path, SceneObject* parent, engine::Stay stay) {
  return InstantiateOrCreate(world, path, parent, stay).template GetOrAdd<T>();
}

// A copy of an asset for somebody who wants to change it.
template <class T>
std::shared_ptr<T> InstantiateOrCreateAssets(World& world, const std::string& path) {
  const auto found = ResourceManager::Of(world).Load<T>(path);
  if (found) return std::make_shared<T>(*found);
  engine::Warn("path is error or can not find \"{}\" target", path);
  return nullptr;
}

}  // namespace studio::PavoLoad
