#include "engine/draw/Mesh.h"

#include <algorithm>

namespace engine {
namespace {

constexpr float fullNormal = 32767, fullUv = 65535, fullWeight = 255;

Lane LaneOf(const glm::vec4& value) {
  return Lane{value.x, value.y, value.z, value.w};
}

}  // namespace

int Mesh::NewVersion() {
  static int last = 0;
  return ++last;
}

const Bounds& Mesh::LocalBounds() const {
  if (boundsVersion_ != version_) {
    boundsVersion_ = version_;
    std::vector<glm::vec3> points;
    for (const SkinVertex& vertex : data_.skin) points.push_back(vertex.position);
    bounds_ = Bounds::Around(points);
  }
  return bounds_;
}

std::shared_ptr<Mesh> Model::Find(std::string_view name) const {
  const auto found = std::ranges::find_if(meshes, [&](const auto& mesh) { return mesh->Data().name == name; });
  return found == meshes.end() ? nullptr : *found;
}

glm::vec3 NormalOf(const SkinVertex& vertex) {
  return glm::vec3(vertex.normal[0], vertex.normal[1], vertex.normal[2]) / fullNormal;
}

void SetNormal(SkinVertex& vertex, const glm::vec3& normal) {
  for (int i = 0; i < 3; ++i)
    vertex.normal[i] = static_cast<std::int16_t>(std::clamp(normal[i], -1.f, 1.f) * fullNormal);
}

glm::vec2 FirstUv(const TextureVertex& vertex) {
  return glm::vec2(vertex.first[0], vertex.first[1]) / fullUv;
}
glm::vec2 SecondUv(const TextureVertex& vertex) {
  return glm::vec2(vertex.second[0], vertex.second[1]) / fullUv;
}

void RecomputeNormals(MeshData& mesh) {
  std::vector<glm::vec3> sums(mesh.skin.size(), glm::vec3(0));
  for (std::size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
    const std::uint16_t* corner = &mesh.triangles[i];
    const glm::vec3& a = mesh.skin[corner[0]].position;
    const glm::vec3 outwards =
        glm::cross(mesh.skin[corner[1]].position - a, mesh.skin[corner[2]].position - a);  // larger ones count for more
    for (int k = 0; k < 3; ++k) sums[corner[k]] += outwards;
  }
  for (std::size_t i = 0; i < sums.size(); ++i)
    if (const float length = glm::length(sums[i]); length > 0) SetNormal(mesh.skin[i], sums[i] / length);
}

MeshData Combine(std::span<const MeshData* const> meshes) {
  MeshData all;
  for (const MeshData* mesh : meshes) {
    if (all.name.empty()) all.name = mesh->name;
    const std::size_t firstVertex = all.skin.size(), firstIndex = all.triangles.size();
    if (firstVertex + mesh->skin.size() > 65536) throw MeshFault("too many vertices for one mesh");
    std::vector<std::uint8_t> places;
    for (const MeshBone& bone : mesh->bones) {
      auto found = std::ranges::find(all.bones, bone.name, &MeshBone::name);
      if (found == all.bones.end()) found = all.bones.insert(found, bone);
      if (all.bones.size() > 256) throw MeshFault("too many bones for one mesh");
      places.push_back(static_cast<std::uint8_t>(found - all.bones.begin()));
    }
    for (SkinVertex vertex : mesh->skin) {
      for (std::uint8_t& bone : vertex.bones) bone = places[bone];
      all.skin.push_back(vertex);
    }
    all.texture.insert(all.texture.end(), mesh->texture.begin(), mesh->texture.end());
    for (std::size_t i = 0; i < mesh->skin.size(); ++i)
      all.afar.push_back(static_cast<std::uint16_t>(firstVertex + (mesh->afar.empty() ? i : mesh->afar[i])));
    for (const std::uint16_t index : mesh->triangles)
      all.triangles.push_back(static_cast<std::uint16_t>(firstVertex + index));
    for (SubMesh part : mesh->parts) {
      part.first += static_cast<std::uint32_t>(firstIndex);
      all.parts.push_back(std::move(part));
    }
    for (BlendShape shape : mesh->shapes) {
      for (ShapeOffset& offset : shape.offsets) offset.vertex += static_cast<std::uint32_t>(firstVertex);
      const auto found = std::ranges::find(all.shapes, shape.name, &BlendShape::name);
      if (found == all.shapes.end()) {
        all.shapes.push_back(std::move(shape));
      } else {
        found->offsets.insert(found->offsets.end(), shape.offsets.begin(), shape.offsets.end());
      }
    }
  }
  return all;
}

Bounds PoseVertices(std::span<const SkinVertex> skin, std::span<const glm::mat4> bones,
                    std::vector<PosedVertex>& posed) {
  posed.resize(skin.size());
  if (skin.empty()) return {};
  std::vector<std::array<Lane, 4>> matrices;
  for (const glm::mat4& bone : bones)
    matrices.push_back({LaneOf(bone[0]), LaneOf(bone[1]), LaneOf(bone[2]), LaneOf(bone[3])});
  constexpr float most = std::numeric_limits<float>::max();
  Lane low{most, most, most, most}, high = -low;
  PosedVertex* to = posed.data();
  for (const SkinVertex& vertex : skin) {
    const auto& first = matrices[vertex.bones[0]];
    Lane x = first[0], y = first[1], z = first[2], w = first[3];
    if (vertex.weights[0] < fullWeight) {
      const float share = static_cast<float>(vertex.weights[0]) / fullWeight;
      x *= share, y *= share, z *= share, w *= share;
      for (int i = 1; i < 4 && vertex.weights[i] != 0; ++i) {
        const auto& next = matrices[vertex.bones[i]];
        const float more = static_cast<float>(vertex.weights[i]) / fullWeight;
        x += next[0] * more, y += next[1] * more, z += next[2] * more, w += next[3] * more;
      }
    }
    const auto turn = [&](const std::int16_t* direction) {
      return x * static_cast<float>(direction[0]) + y * static_cast<float>(direction[1]) +
             z * static_cast<float>(direction[2]);
    };
    to->position = x * vertex.position.x + y * vertex.position.y + z * vertex.position.z + w;
    to->normal = turn(vertex.normal);
    to->tangent = turn(vertex.tangent);
    low = to->position < low ? to->position : low;
    high = to->position > high ? to->position : high;
    ++to;
  }
  return {{low[0], low[1], low[2]}, {high[0], high[1], high[2]}};
}

}  // namespace engine
