// The figure at rest, as content/clips/skeleton.txt gives it: right-handed, in centimetres, x to her left, z forward.
#pragma once

#include <filesystem>
#include <glm/glm.hpp>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class SceneObject;
}

namespace press {

struct Body {
  struct Bone {
    std::string name;
    int parent = -1;
    glm::dvec3 rest{};
  };
  std::filesystem::path file;
  std::vector<Bone> bones;  // parents first
  std::map<std::string, int, std::less<>> indices;
  std::map<std::string, glm::dvec3, std::less<>> tips;
  double floor = 0;

  std::size_t Index(std::string_view bone) const;  // throws Fault, as Tip does
  const glm::dvec3& Rest(std::string_view bone) const { return bones[Index(bone)].rest; }
  const glm::dvec3& Tip(std::string_view bone) const;
};

Body ReadBody(const std::filesystem::path& file);  // throws Fault

// The same bones as objects of the engine: metres, left-handed, standing on the floor.
void AddBones(const Body& body, engine::SceneObject& figure);

}  // namespace press
