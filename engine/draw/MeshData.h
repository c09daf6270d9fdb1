// Meshes as the press writes them and figures are drawn from them; no graphics in here. A file holds the meshes of one
// model, one for each renderer. Metres, x right, y up, z away; a figure stands on the floor and faces +z.
//
// To draw one: keep `skin` in memory and pose it on the processor (one run over 32-byte records, bones as 4x4
// matrices), upload `texture` and `triangles` once. Seen from outside triangles run clockwise (glFrontFace(GL_CW)), and
// the cross product of a triangle's first and second side points outwards.
#pragma once

#include <cstdint>
#include <glm/glm.hpp>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// All that posing reads and blend shapes change.
struct SkinVertex {
  glm::vec3 position;
  std::int16_t normal[3];   // of 32767
  std::int16_t tangent[3];  // of 32767; along the thread of cloth or the strand of hair
  std::uint8_t bones[4];    // places in MeshData::bones
  std::uint8_t weights[4];  // of 255, largest first; they add up to 255
};
static_assert(sizeof(SkinVertex) == 32);

// Both sets of texture coordinates as shares of 65535, from the lower left. For a garment the first lays out the
// pattern, the second is for the weave: there, 1 is `weaveSize` metres.
struct TextureVertex {
  std::uint16_t first[2], second[2];
};
constexpr float weaveSize = 4;

struct MeshBone {
  std::string name;
  glm::vec3 joint;  // at rest every bone stands unturned at its joint
};

struct SubMesh {
  std::string material;
  std::uint32_t first = 0, count = 0;  // within MeshData::triangles
};

struct ShapeOffset {
  std::uint32_t vertex;
  glm::vec3 position, normal;  // to be added at full weight
};

struct BlendShape {
  std::string name;
  std::vector<ShapeOffset> offsets;  // only what moves
};

// Vertices along a line that scissors follow, in the order of the cut.
struct CutChain {
  std::string name;
  std::vector<std::uint32_t> vertices;
};

// What else there is to know for those who use the mesh: "heels" is how far shoes raise the heel (pumps: 1),
// "pattern" how many metres the first texture coordinates span, "collar" the weight of "long" for a necklace over it.
struct MeshNumber {
  std::string name;
  float value;
};

struct MeshData {
  float Number(std::string_view wanted, float otherwise = 0) const;

  std::string name;  // of its renderer
  std::vector<SkinVertex> skin;
  std::vector<TextureVertex> texture;
  std::vector<std::uint16_t> triangles;  // three vertices each
  std::vector<SubMesh> parts;
  std::vector<std::uint16_t> afar;  // for each vertex the one that it is drawn as from afar, or nothing; see Thin.h
  std::vector<MeshBone> bones;
  std::vector<BlendShape> shapes;
  std::vector<CutChain> cuts;
  std::vector<MeshNumber> numbers;
};

struct MeshFault : std::runtime_error {
  using std::runtime_error::runtime_error;
};

std::string WriteMeshes(const std::vector<MeshData>& meshes);
std::vector<MeshData> ReadMeshes(std::string_view file);  // throws MeshFault for anything but an intact file

}  // namespace engine
