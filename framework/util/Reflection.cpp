#include "framework/util/Reflection.h"

#include "engine/object/Template.h"

namespace framework {

SceneObject* Create(World& world, const std::string& typeName, const Json& parameters) {
  const Json components = Json::MakeObject({{typeName, parameters}});
  engine::Reading reading;
  reading.assets = world.assets;
  reading.unknownKeys = true;
  const engine::Template described(world, Json::MakeObject({{"name", typeName}, {"components", components}}), reading);
  return reading.problems.empty() ? &described.Instantiate(nullptr) : nullptr;
}

}  // namespace framework
