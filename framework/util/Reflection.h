// Components by the names of their classes, as content writes them.
#pragma once

#include "engine/frame/World.h"
#include "framework/kernel/Fwd.h"

namespace framework {

// The classes of this name that serve as a Base, of which a program knows one at most.
template <class Base = Component>
std::vector<const engine::ComponentType*> FindTypes(const World& world, const std::string& name) {
  const engine::ComponentType* type = world.types.Find(name);
  if (!type || !dynamic_cast<Base*>(type->make().get())) return {};
  return {type};
}

// A new object with such a component, whose fields are set as in content. Null when no class of that name is known, or
// when it has no such fields.
SceneObject* Create(World& world, const std::string& typeName, const engine::Json& parameters = Json::MakeObject());

template <class Service>
Service* CreateProvider(World& world, const std::string& className,
                        const engine::Json& parameters = Json::MakeObject()) {
  SceneObject* made = FindTypes<Service>(world, className).empty() ? nullptr : Create(world, className, parameters);
  return made ? made->template Get<Service>() : nullptr;
}

// Who serves an interface: a component that is there already, else a new one of that class. Null when that does not.
template <class Service>
Service* FindProvider(World& world, const std::string& className) {
  auto* found = world.Find<Service>();
  return found ? found : CreateProvider<Service>(world, className);
}

}  // namespace framework
