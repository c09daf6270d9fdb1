// Components by the names of their classes, as content writes them.
#pragma once

#include "engine/frame/World.h"
#include "framework/kernel/Fwd.h"

namespace framework {

// A new object with such a component. Null when no class of that name is known.
SceneObject* Create(World& world, const std::string& typeName);

// Who serves an interface: a component that is there already, else a new one of that class. Null when that does not.
template <class Service>
Service* FindProvider(World& world, const std::string& className) {
  if (auto* found = world.Find<Service>()) return found;
  SceneObject* made = Create(world, className);
  auto* provider = made ? made->template Get<Service>() : nullptr;
  if (made && !provider) made->Destroy();
  return provider;
}

}  // namespace framework
