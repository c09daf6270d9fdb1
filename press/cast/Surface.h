// Triangle surfaces and what a tailor does to them. Everything is in decimetres as the base mesh has it: x to the right
// of the picture, y up, z towards the viewer, triangles counter-clockwise seen from outside.
#pragma once

#include <array>
#include <functional>
#include <glm/glm.hpp>
#include <span>
#include <vector>

namespace press::cast {

using glm::vec2, glm::vec3;
using Points = std::vector<vec3>;
using Triangle = std::array<int, 3>;
using Triangles = std::vector<Triangle>;

constexpr float pi = 3.14159265f;

// 0 at `from`, 1 at `to` and soft in between; falls when `from` is the larger one.
float Step(float from, float to, float x);
// 1 in the middle, 0 far outside; a higher power gives it a flat top.
float Spot(vec2 offset, vec2 size, float power = 1);
// Reads a curve that is given by points, with rising places.
float Along(std::span<const vec2> curve, float x);
vec3 Unit(vec3 v);

// Values for each vertex, `width` side by side: weights over all bones.
struct Rows {
  explicit Rows(int width = 0, std::size_t count = 0) : width(width), cells(count * width) {}
  std::span<float> operator[](std::size_t row) { return {&cells[row * width], std::size_t(width)}; }
  std::span<const float> operator[](std::size_t row) const { return {&cells[row * width], std::size_t(width)}; }
  std::size_t Count() const { return width ? cells.size() / width : 0; }

  int width;
  std::vector<float> cells;
};

struct Surface {
  Points at;
  Points rest;  // the same points on the unshaped base mesh: rules for seams and hems hold there for every figure
  Rows weights;
  Triangles triangles;
  // Clothes have these too: the light's normals, and what lies before (above zero) or behind the side seams.
  Points normals = {};
  std::vector<float> side = {};
};

Points Normals(const Points& at, const Triangles& triangles);
// The same across seams, where two vertices share a place.
Points WeldedNormals(const Points& at, const Triangles& triangles);

// Averages each vertex with its neighbours; the border only along itself.
class Smoother {
 public:
  Smoother(std::size_t count, const Triangles& triangles);
  void operator()(Points& values, int times, float strength = .5f) const;
  void operator()(Rows& values, int times, float strength = .5f) const;

 private:
  void Run(std::span<float> values, int width, int times, float strength) const;
  std::vector<int> first_, neighbours_;
};

void Subdivide(Surface& surface);
// Every edge that only one triangle has, in that triangle's direction, with its third vertex.
std::vector<Triangle> Border(const Triangles& triangles);

// What is left where `keep` is above zero, cut exactly at zero. `line`, if asked for, names the vertices on the cut.
Surface Clip(const Surface& surface, const std::vector<float>& keep, std::vector<int>* line = nullptr);

// Drops vertices that no triangle uses; answers the old place of each that is left.
std::vector<int> Tidy(Triangles& triangles, std::size_t count);
template <class T>
std::vector<T> Pick(const std::vector<T>& all, const std::vector<int>& which) {
  std::vector<T> picked;
  picked.reserve(which.size());
  for (const int i : which) picked.push_back(all[i]);
  return picked;
}
Rows Pick(const Rows& all, const std::vector<int>& which);

// Vertices in rows, `across` of them in each.
Triangles Grid(int across, int rows);
void Append(Triangles& triangles, const Triangles& more, int offset);

// Where a line of sight from the front meets a surface.
struct Hit {
  int triangle = -1;
  vec3 share{0};  // of the triangle's vertices
};
Hit Project(const Points& at, const Triangles& triangles, vec2 from);
vec3 Mix(const Points& values, const Triangle& triangle, vec3 share);

}  // namespace press::cast
