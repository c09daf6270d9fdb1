#include "press/cast/Trim.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace press::cast {

void Trim(Surface& cloth, const std::function<bool(vec3 rest)>& which, std::vector<vec2> steps, vec2 waves) {
  std::map<int, vec3> rims;  // the way on from each vertex of the edge
  std::vector<Triangle> edges;
  for (const Triangle& edge : Border(cloth.triangles)) {
    const auto& [a, b, inner] = edge;
    if (!which((cloth.rest[a] + cloth.rest[b]) / 2.f)) continue;
    const vec3 along = Unit(cloth.at[b] - cloth.at[a]), off = (cloth.at[a] + cloth.at[b]) / 2.f - cloth.at[inner];
    const vec3 out = Unit(off - along * glm::dot(off, along));
    edges.push_back(edge);
    rims[a] += out, rims[b] += out;
  }
  // Cut triangles leave a ragged edge; it is drawn straight before anything is sewn to it.
  std::map<int, std::vector<int>> beside;
  for (const auto& [a, b, inner] : edges) beside[a].push_back(b), beside[b].push_back(a);
  for (int pass = 0; pass < 12; ++pass) {
    const float pull = pass % 2 ? -.53f : .5f;  // there and back again, or round edges would shrink
    std::map<int, vec3> even = rims, places;
    for (const auto& [v, near] : beside) {
      if (near.size() != 2) continue;
      even[v] = Unit(rims[v] + .5f * (rims[near[0]] + rims[near[1]]));
      places[v] = glm::mix(cloth.at[v], (cloth.at[near[0]] + cloth.at[near[1]]) / 2.f, pull);
    }
    for (const auto& [v, place] : places) cloth.at[v] = place;
    rims = std::move(even);
  }
  // Frills count their waves around the body, or around each arm.
  vec3 middle(0);
  float inner = 1e9f;
  for (const auto& [v, rim] : rims) {
    middle += vec3(std::abs(cloth.at[v].x), cloth.at[v].y, cloth.at[v].z) / float(rims.size());
    inner = std::min(inner, std::abs(cloth.at[v].x));
  }
  const auto around = [&](vec3 p) {
    return inner > .7f ? std::atan2(p.z - middle.z, p.y - middle.y) : std::atan2(p.x, p.z - .17f);
  };
  steps.insert(steps.begin(), vec2(0));
  const auto way = [&](std::size_t strip) { return glm::normalize(steps[strip + 1] - steps[strip]); };
  const auto back = [&](std::size_t strip) { return way(strip).x < -.3f; };
  // Each strip lies between two steps and has vertices of its own, with the light of its neighbours.
  for (std::size_t strip = 0; strip + 1 < steps.size(); ++strip) {
    std::map<int, int> rings[2];
    for (const std::size_t end : {0, 1}) {
      vec2 facing(0);
      for (std::size_t near = strip + end - 1; near != strip + end + 1; ++near)
        if (near < steps.size() - 1) facing += vec2(way(near).x, -way(near).y) * (back(near) ? -1.f : 1.f);
      if (strip + end == 0) facing += vec2(1, 0);
      for (const auto& [v, rim] : rims) {
        const vec3 normal = cloth.normals[v], out = Unit(rim - normal * glm::dot(rim, normal));
        const vec2 step = steps[strip + end];
        const float wave = waves.x * step.x * std::sin(waves.y * around(cloth.at[v]));
        rings[end][v] = int(cloth.at.size());
        cloth.at.push_back(cloth.at[v] + out * step.x + normal * (step.y + wave));
        cloth.rest.push_back(cloth.rest[v]);
        cloth.normals.push_back(Unit(normal * facing.x + out * facing.y));
        cloth.side.push_back(cloth.side[v]);
        const std::vector<float> row(cloth.weights[v].begin(), cloth.weights[v].end());
        cloth.weights.cells.insert(cloth.weights.cells.end(), row.begin(), row.end());
      }
    }
    for (const auto& [a, b, inner] : edges) {
      Triangle first{rings[0][b], rings[0][a], rings[1][a]}, second{rings[0][b], rings[1][a], rings[1][b]};
      if (back(strip)) std::swap(first[0], first[1]), std::swap(second[0], second[1]);
      cloth.triangles.push_back(first), cloth.triangles.push_back(second);
    }
  }
}

std::vector<vec2> ReadSteps(const engine::Json& list) {
  std::vector<vec2> steps;
  for (const engine::Json& step : list.Items())
    steps.push_back({step.Items()[0].AsNumber(), step.Items()[1].AsNumber()});
  return steps;
}

}  // namespace press::cast
