// Fewer triangles for those who see a mesh from afar, as textures have smaller copies. No graphics in here.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/draw/MeshData.h"

namespace engine {

constexpr float thinnedBy = .0015f;  // metres that a surface may lie off: less than a pixel from afar

// For each vertex the one that it is drawn as from afar. Seams, cuts and the borders between parts stay as they are.
std::vector<std::uint16_t> DrawnAfar(const MeshData& mesh);

// Adds the same parts, drawn between those vertices, behind the triangles that are there.
std::vector<SubMesh> AddThinned(const std::vector<std::uint16_t>& afar, const std::vector<SubMesh>& parts,
                                std::vector<std::uint16_t>& triangles);

}  // namespace engine
