#include "framework/util/Reflection.h"

#include "engine/object/Template.h"

namespace framework {

SceneObject* Create(World& world, const std::string& typeName) {
  if (!world.types.Find(typeName)) return nullptr;
  engine::Json description = engine::Json::Parse(R"({"components": {")" + typeName + R"(": {}}})");
  engine::Reading reading;
  SceneObject& made = engine::Template(world, description, reading).Instantiate(nullptr);
  made.SetName(typeName);
  return &made;
}

}  // namespace framework
