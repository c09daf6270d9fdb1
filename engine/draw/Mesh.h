// A mesh in use. It is shared by all who draw it; whoever edits one asks for a copy of his own.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/draw/Geometry.h"
#include "engine/draw/MeshData.h"

namespace engine {

class Mesh {
 public:
  Mesh() = default;
  explicit Mesh(MeshData data) : data_(std::move(data)) {}

  const MeshData& Data() const { return data_; }
  // For changes. Whoever draws it notices by the version, which no other state of any mesh has.
  MeshData& Edit() {
    version_ = NewVersion();
    return data_;
  }
  int Version() const { return version_; }
  const Bounds& LocalBounds() const;

 private:
  static int NewVersion();

  MeshData data_;
  int version_ = NewVersion();
  mutable Bounds bounds_;
  mutable int boundsVersion_ = -1;
};

// All meshes of a file: one figure, one garment.
struct Model {
  std::vector<std::shared_ptr<Mesh>> meshes;
  std::shared_ptr<Mesh> Find(std::string_view name) const;
};

glm::vec3 NormalOf(const SkinVertex& vertex);
void SetNormal(SkinVertex& vertex, const glm::vec3& normal);
glm::vec2 FirstUv(const TextureVertex& vertex);
glm::vec2 SecondUv(const TextureVertex& vertex);

// Smooth over all triangles that share a vertex.
void RecomputeNormals(MeshData& mesh);

// One mesh with the parts of all, as they stand. Bones of one name become one.
MeshData Combine(std::span<const MeshData* const> meshes);

// ---------------------------------------------------------------- posing

// Four floats that the processor handles at once; the last is idle.
using Lane [[gnu::vector_size(16)]] = float;
struct PosedVertex {
  Lane position, normal, tangent;
  glm::vec3 Position() const { return {position[0], position[1], position[2]}; }
  glm::vec3 Normal() const { return glm::normalize(glm::vec3(normal[0], normal[1], normal[2])); }
};

// Moves every vertex with its bones. The matrices lead from the mesh at rest into the world, in the order of its bones.
Bounds PoseVertices(std::span<const SkinVertex> skin, std::span<const glm::mat4> bones,
                    std::vector<PosedVertex>& posed);

}  // namespace engine
