// A mesh in the making, still in the space of the base mesh, and its way into the file that the game reads.
#pragma once

#include <string>
#include <vector>

#include "engine/draw/MeshData.h"
#include "press/cast/Figure.h"
#include "press/cast/Surface.h"

namespace press::cast {

struct Draft {
  struct Shape {
    std::string name;
    Points offsets, normals;  // what is added to each vertex; normals may be left out
  };
  struct Cut {
    std::string name;
    std::vector<int> vertices;
  };

  // Appends a piece; its triangles get the material.
  void Add(const Draft& piece);
  void Add(const Surface& surface, int material);

  std::string name;  // of the renderer
  Points at, normals, tangents;
  std::vector<vec2> first, second;  // texture coordinates, 0 to 1
  Rows weights;
  Triangles triangles;
  std::vector<int> materials;  // of each triangle; 1 is mat_001
  int parts = 0;               // at least so many materials, even if some have no triangles
  std::vector<Shape> shapes;
  std::vector<Cut> cuts;
  std::vector<engine::MeshNumber> numbers;
};

// Rows in which one bone carries everything.
Rows Rigid(std::size_t count, int bones, int bone);
// Which way the first texture coordinate runs on the surface.
Points Tangents(const Points& at, const Points& normals, const std::vector<vec2>& texture, const Triangles& triangles);

engine::MeshData Pack(const Draft& draft, const std::vector<Bone>& skeleton, float floor);
// Into the game's space: metres from the floor, facing +z.
vec3 ToGame(vec3 at, float floor);

}  // namespace press::cast
