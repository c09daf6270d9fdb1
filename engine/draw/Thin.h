// Fewer triangles for those who see a mesh from afar, as textures have smaller copies. No graphics in here.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/draw/MeshData.h"

namespace engine {

constexpr float thinnedBy = .0015f;  // metres that a surface may lie off: less than a pixel from afar

// For each vertex the one that it is drawn as from afar. Edges, seams and cuts stay as they are.
std::vector<std::uint16_t> DrawnAfar(const MeshData& mesh);

// Adds the same parts, drawn between those vertices, behind the triangles that are there. These may be but some of the
// mesh; their rim then stays as it is, or it would stick out from under what hides the others.
std::vector<SubMesh> AddThinned(const MeshData& mesh, const std::vector<SubMesh>& parts,
                                std::vector<std::uint16_t>& triangles);

}  // namespace engine
