#include "press/cast/Surface.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numeric>
#include <tuple>

namespace press::cast {

float Step(float from, float to, float x) {
  const float t = std::clamp((x - from) / (to - from), 0.f, 1.f);
  return t * t * (3 - 2 * t);
}

float Spot(vec2 offset, vec2 size, float power) {
  const vec2 d = offset / size;
  return std::exp(-std::pow(glm::dot(d, d), power));
}

float Along(std::span<const vec2> curve, float x) {
  if (x <= curve.front().x) return curve.front().y;
  for (std::size_t i = 1; i < curve.size(); ++i)
    if (x <= curve[i].x)
      return glm::mix(curve[i - 1].y, curve[i].y, (x - curve[i - 1].x) / (curve[i].x - curve[i - 1].x));
  return curve.back().y;
}

vec3 Unit(vec3 v) {
  return v / std::max(glm::length(v), 1e-9f);
}

static void AddFaceNormals(const Points& at, const Triangles& triangles, const std::function<vec3&(int)>& sum) {
  for (const Triangle& t : triangles) {
    const vec3 normal = glm::cross(at[t[1]] - at[t[0]], at[t[2]] - at[t[0]]);
    for (const int i : t) sum(i) += normal;
  }
}

Points Normals(const Points& at, const Triangles& triangles) {
  Points normals(at.size(), vec3(0));
  AddFaceNormals(at, triangles, [&](int i) -> vec3& { return normals[i]; });
  for (vec3& normal : normals) normal = Unit(normal);
  return normals;
}

Points WeldedNormals(const Points& at, const Triangles& triangles) {
  std::map<std::tuple<int, int, int>, int> places;
  std::vector<int> place(at.size());
  for (std::size_t i = 0; i < at.size(); ++i) {
    const glm::ivec3 key(glm::round(at[i] * 1e4f));
    place[i] = places.try_emplace({key.x, key.y, key.z}, int(places.size())).first->second;
  }
  Points sums(places.size(), vec3(0));
  AddFaceNormals(at, triangles, [&](int i) -> vec3& { return sums[place[i]]; });
  Points normals(at.size());
  for (std::size_t i = 0; i < at.size(); ++i) normals[i] = Unit(sums[place[i]]);
  return normals;
}

// ---------------------------------------------------------------- smoothing

// Every edge once, with the number of triangles at it.
static std::vector<std::tuple<int, int, int>> Edges(const Triangles& triangles) {
  std::vector<std::pair<int, int>> all;
  all.reserve(triangles.size() * 3);
  for (const Triangle& t : triangles)
    for (int k = 0; k < 3; ++k) all.push_back(std::minmax(t[k], t[(k + 1) % 3]));
  std::sort(all.begin(), all.end());
  std::vector<std::tuple<int, int, int>> edges;
  for (std::size_t i = 0, next = 0; i < all.size(); i = next) {
    while (next < all.size() && all[next] == all[i]) ++next;
    edges.emplace_back(all[i].first, all[i].second, int(next - i));
  }
  return edges;
}

Smoother::Smoother(std::size_t count, const Triangles& triangles) : first_(count + 1, 0) {
  const auto edges = Edges(triangles);
  std::vector<bool> border(count, false);
  for (const auto& [a, b, uses] : edges)
    if (uses == 1) border[a] = border[b] = true;
  const auto visit = [&](const auto& link) {
    for (const auto& [a, b, uses] : edges) {
      if (!border[a] || uses == 1) link(a, b);
      if (!border[b] || uses == 1) link(b, a);
    }
  };
  visit([&](int a, int) { ++first_[a + 1]; });
  std::partial_sum(first_.begin(), first_.end(), first_.begin());
  neighbours_.resize(first_.back());
  std::vector<int> next(first_.begin(), first_.end() - 1);
  visit([&](int a, int b) { neighbours_[next[a]++] = b; });
}

void Smoother::Run(std::span<float> values, int width, int times, float strength) const {
  std::vector<float> old(values.size());
  for (; times > 0; --times) {
    std::copy(values.begin(), values.end(), old.begin());
    for (std::size_t i = 0; i + 1 < first_.size(); ++i) {
      const int from = first_[i], to = first_[i + 1];
      if (from == to) continue;
      float* value = &values[i * width];
      const float share = strength / float(to - from);
      for (int k = 0; k < width; ++k) value[k] *= 1 - strength;
      for (int n = from; n < to; ++n) {
        const float* other = &old[std::size_t(neighbours_[n]) * width];
        for (int k = 0; k < width; ++k) value[k] += share * other[k];
      }
    }
  }
}

void Smoother::operator()(Points& values, int times, float strength) const {
  Run({&values[0].x, values.size() * 3}, 3, times, strength);
}
void Smoother::operator()(Rows& values, int times, float strength) const {
  Run(values.cells, values.width, times, strength);
}

// ---------------------------------------------------------------- cutting

// New vertices between two old ones, made once for each edge.
class Between {
 public:
  explicit Between(Surface& surface) : surface_(surface) {}
  int operator()(int a, int b, float share) {
    const auto [found, isNew] = made_.try_emplace(std::minmax(a, b), int(surface_.at.size()));
    if (isNew) {
      surface_.at.push_back(glm::mix(surface_.at[a], surface_.at[b], share));
      surface_.rest.push_back(glm::mix(surface_.rest[a], surface_.rest[b], share));
      if (!surface_.normals.empty())
        surface_.normals.push_back(Unit(glm::mix(surface_.normals[a], surface_.normals[b], share)));
      if (!surface_.side.empty()) surface_.side.push_back(glm::mix(surface_.side[a], surface_.side[b], share));
      Rows& weights = surface_.weights;
      for (int k = 0; k < weights.width; ++k) weights.cells.push_back(glm::mix(weights[a][k], weights[b][k], share));
    }
    return found->second;
  }

 private:
  Surface& surface_;
  std::map<std::pair<int, int>, int> made_;
};

void Subdivide(Surface& surface) {
  Between between(surface);
  Triangles finer;
  finer.reserve(surface.triangles.size() * 4);
  for (const auto& [a, b, c] : surface.triangles) {
    const int ab = between(a, b, .5f), bc = between(b, c, .5f), ca = between(c, a, .5f);
    finer.insert(finer.end(), {{a, ab, ca}, {ab, b, bc}, {ca, bc, c}, {ab, bc, ca}});
  }
  surface.triangles = std::move(finer);
}

std::vector<Triangle> Border(const Triangles& triangles) {
  std::map<std::pair<int, int>, int> uses;
  for (const Triangle& t : triangles)
    for (int k = 0; k < 3; ++k) ++uses[std::minmax(t[k], t[(k + 1) % 3])];
  std::vector<Triangle> border;
  for (const Triangle& t : triangles)
    for (int k = 0; k < 3; ++k)
      if (uses[std::minmax(t[k], t[(k + 1) % 3])] == 1) border.push_back({t[k], t[(k + 1) % 3], t[(k + 2) % 3]});
  return border;
}

Surface Clip(const Surface& surface, const std::vector<float>& keep, std::vector<int>* line) {
  Surface cut = surface;
  Between between(cut);
  cut.triangles.clear();
  for (const Triangle& t : surface.triangles) {
    int corners[4], count = 0;
    for (int k = 0; k < 3; ++k) {
      const int a = t[k], b = t[(k + 1) % 3];
      const bool in = keep[a] > 0;
      if (in) corners[count++] = a;
      // The share is taken from the lower vertex, so that both neighbours cut alike.
      if (in != keep[b] > 0)
        corners[count++] =
            a < b ? between(a, b, keep[a] / (keep[a] - keep[b])) : between(b, a, keep[b] / (keep[b] - keep[a]));
    }
    for (int k = 2; k < count; ++k) cut.triangles.push_back({corners[0], corners[k - 1], corners[k]});
  }
  const std::vector<int> left = Tidy(cut.triangles, cut.at.size());
  cut.at = Pick(cut.at, left);
  cut.rest = Pick(cut.rest, left);
  cut.weights = Pick(cut.weights, left);
  if (!cut.normals.empty()) cut.normals = Pick(cut.normals, left);
  if (!cut.side.empty()) cut.side = Pick(cut.side, left);
  if (line)
    for (std::size_t i = 0; i < left.size(); ++i)
      if (left[i] >= int(surface.at.size())) line->push_back(int(i));
  return cut;
}

std::vector<int> Tidy(Triangles& triangles, std::size_t count) {
  std::vector<int> place(count, -1), left;
  for (const Triangle& t : triangles)
    for (const int i : t) place[i] = 0;
  for (std::size_t i = 0; i < count; ++i)
    if (place[i] == 0) {
      place[i] = int(left.size());
      left.push_back(int(i));
    }
  for (Triangle& t : triangles)
    for (int& i : t) i = place[i];
  return left;
}

Rows Pick(const Rows& all, const std::vector<int>& which) {
  Rows picked(all.width, which.size());
  for (std::size_t i = 0; i < which.size(); ++i) std::ranges::copy(all[which[i]], picked[i].begin());
  return picked;
}

Triangles Grid(int across, int rows) {
  Triangles triangles;
  for (int y = 0; y + 1 < rows; ++y)
    for (int x = 0; x + 1 < across; ++x) {
      const int a = y * across + x, b = a + 1, c = b + across, d = a + across;
      triangles.insert(triangles.end(), {{a, b, c}, {a, c, d}});
    }
  return triangles;
}

void Append(Triangles& triangles, const Triangles& more, int offset) {
  for (const auto& [a, b, c] : more) triangles.push_back({a + offset, b + offset, c + offset});
}

// ---------------------------------------------------------------- looking at it from the front

Hit Project(const Points& at, const Triangles& triangles, vec2 from) {
  Hit nearest;
  float depth = -1e9f;
  for (std::size_t i = 0; i < triangles.size(); ++i) {
    const vec3 a = at[triangles[i][0]], b = at[triangles[i][1]], c = at[triangles[i][2]];
    const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
    if (std::abs(area) < 1e-12f) continue;
    const float second = ((from.x - a.x) * (c.y - a.y) - (from.y - a.y) * (c.x - a.x)) / area;
    const float third = ((b.x - a.x) * (from.y - a.y) - (b.y - a.y) * (from.x - a.x)) / area;
    const vec3 share(1 - second - third, second, third);
    if (share.x < -1e-4f || share.y < -1e-4f || share.z < -1e-4f) continue;
    const float z = share.x * a.z + share.y * b.z + share.z * c.z;
    if (z > depth) {
      depth = z;
      nearest = {int(i), share};
    }
  }
  return nearest;
}

vec3 Mix(const Points& values, const Triangle& triangle, vec3 share) {
  return values[triangle[0]] * share.x + values[triangle[1]] * share.y + values[triangle[2]] * share.z;
}

}  // namespace press::cast
