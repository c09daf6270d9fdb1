#include <gtest/gtest.h>

#include <glm/gtx/intersect.hpp>

#include "engine/assets/Assets.h"
#include "engine/draw/DrawTypes.h"
#include "engine/draw/Mesh.h"

namespace studio {
namespace {

using engine::MeshData;

// Whether cloth lies before that point, as seen from the front.
bool IsHidden(glm::vec3 point, const MeshData& cloth) {
  const auto corner = [&](std::size_t at) { return cloth.skin[cloth.triangles[at]].position; };
  constexpr float longest = .05f;  // metres: whose first corner is farther away has no other near
  for (std::size_t i = 0; i < cloth.triangles.size(); i += 3) {
    if (glm::distance(glm::vec2(corner(i)), glm::vec2(point)) > longest) continue;
    glm::vec2 inside;
    float far = 0;
    if (glm::intersectRayTriangle(point, {0, 0, 1}, corner(i), corner(i + 1), corner(i + 2), inside, far) && far > 0)
      return true;
  }
  return false;
}

// By what hangs in front: the rest may lie below a collar, and the backs of beads in the cloth.
TEST(Necklaces, AreSeenOverWhateverElseSheWears) {
  engine::Assets assets("build/data");
  engine::AddDrawLoaders(assets);
  const auto load = [&](const std::string& name) -> const MeshData& {
    return assets.Load<engine::Mesh>("cast/" + name + "/" + name)->Data();
  };
  const std::pair<const char*, int> garments[] = {
      {"top_00", 8}, {"dress_00", 8}, {"diy_top_00", 9}, {"diy_dress_00", 8}, {"diy_jacket_00", 5}};
  for (const char* name : {"necklace_001", "necklace_002"}) {
    const MeshData& necklace = load(name);
    for (const auto& [kind, count] : garments)
      for (int i = 1; i <= count; ++i) {
        const std::string id = kind + std::to_string(i) + (std::string_view(kind).starts_with("diy") ? "_final" : "");
        const MeshData& cloth = load(id);
        std::vector<glm::vec3> points;
        for (const engine::SkinVertex& vertex : necklace.skin) points.push_back(vertex.position);
        for (const engine::ShapeOffset& offset : necklace.shapes.at(0).offsets)
          points[offset.vertex] += offset.position * cloth.Number("collar");
        const glm::vec3 lowest = *std::ranges::min_element(points, {}, &glm::vec3::y);
        std::erase_if(points, [&](const glm::vec3& point) { return point.z < lowest.z - .03f; });
        const auto hidden = std::ranges::count_if(points, [&](const glm::vec3& p) { return IsHidden(p, cloth); });
        EXPECT_LT(hidden, std::ssize(points) / 2) << name << " with " << id;
      }
  }
}

}  // namespace
}  // namespace studio
