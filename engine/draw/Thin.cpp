#include "engine/draw/Thin.h"

#include <algorithm>
#include <array>
#include <map>
#include <numeric>
#include <tuple>
#include <utility>

#include "engine/draw/Mesh.h"

namespace engine {
namespace {

// Tells the sum of squared distances to many planes at once.
class Planes {
 public:
  void Add(const glm::dvec3& normal, const glm::dvec3& on) {
    const glm::dvec4 plane(normal, -glm::dot(normal, on));
    sum_ += glm::outerProduct(plane, plane);
  }
  void Add(const Planes& other) { sum_ += other.sum_; }
  double At(const glm::dvec3& place) const { return glm::dot(glm::dvec4(place, 1), sum_ * glm::dvec4(place, 1)); }

 private:
  glm::dmat4 sum_{0};
};

glm::dvec3 UnitOrNothing(const glm::dvec3& vector) {
  const double length = glm::length(vector);
  return length > 1e-12 ? vector / length : glm::dvec3(0);
}

// Joins vertices with a neighbour, the flattest places first, as long as the surface stays where it was.
class Thinner {
 public:
  explicit Thinner(const MeshData& mesh)
      : mesh_(mesh),
        triangles_(mesh.triangles),
        to_(mesh.skin.size()),
        around_(mesh.skin.size()),
        planes_(mesh.skin.size()),
        moves_(mesh.skin.size()),
        fixed_(mesh.skin.size()) {
    std::iota(to_.begin(), to_.end(), std::uint16_t{0});
    for (std::uint32_t i = 0; i < triangles_.size(); i += 3)
      for (const std::uint16_t corner : Corners(i)) {
        around_[corner].push_back(i);
        planes_[corner].Add(Outwards(i), At(corner));
      }
    for (std::size_t i = 0; i < mesh.shapes.size(); ++i)
      for (const ShapeOffset& offset : mesh.shapes[i].offsets) moves_[offset.vertex].emplace_back(i, offset.position);
    FixSeams();
    FixParts();
    FixEdges();
  }

  std::vector<std::uint16_t> Run() {
    constexpr int rounds = 8;
    for (int round = 0; round < rounds && JoinSome(); ++round) {
    }
    for (std::uint16_t& to : to_)
      while (to_[to] != to) to = to_[to];
    return std::move(to_);
  }

 private:
  struct Join {
    double off;
    std::uint16_t from, to;
    auto Order() const { return std::tuple(off, from, to); }
  };
  using Triangle = std::array<std::uint16_t, 3>;

  glm::dvec3 At(std::uint16_t vertex) const { return mesh_.skin[vertex].position; }
  Triangle Corners(std::uint32_t at) const { return {triangles_[at], triangles_[at + 1], triangles_[at + 2]}; }
  bool Has(std::uint32_t at, std::uint16_t vertex) const { return std::ranges::count(Corners(at), vertex) > 0; }

  // Of a triangle, as it is or as it would be with another vertex in the place of one.
  glm::dvec3 Outwards(std::uint32_t at, std::uint16_t from = 0, std::uint16_t to = 0) const {
    Triangle corners = Corners(at);
    std::ranges::replace(corners, from, to);
    const glm::dvec3 a = At(corners[0]);
    return UnitOrNothing(glm::cross(At(corners[1]) - a, At(corners[2]) - a));
  }

  // Where the texture is cut, vertices share a place.
  void FixSeams() {
    std::map<std::array<float, 3>, std::uint16_t> places;
    for (std::size_t i = 0; i < mesh_.skin.size(); ++i) {
      const glm::vec3& at = mesh_.skin[i].position;
      const auto [first, isNew] = places.emplace(std::array{at.x, at.y, at.z}, static_cast<std::uint16_t>(i));
      if (!isNew) fixed_[i] = fixed_[first->second] = true;
    }
    for (const CutChain& cut : mesh_.cuts)
      for (const std::uint32_t vertex : cut.vertices) fixed_[vertex] = true;
  }

  void FixParts() {
    std::vector<const SubMesh*> owner(mesh_.skin.size());
    for (const SubMesh& part : mesh_.parts)
      for (std::uint32_t i = part.first; i < part.first + part.count; ++i) {
        const SubMesh* before = std::exchange(owner[triangles_[i]], &part);
        if (before && before != &part) fixed_[triangles_[i]] = true;
      }
  }

  // What ends there may touch something else, and no gap must open between the two.
  void FixEdges() {
    std::map<std::pair<std::uint16_t, std::uint16_t>, int> sides;
    for (std::uint32_t i = 0; i < triangles_.size(); i += 3)
      for (const auto [a, b] : {std::pair(0, 1), {1, 2}, {2, 0}}) ++sides[std::minmax(Corners(i)[a], Corners(i)[b])];
    for (const auto& [side, count] : sides)
      if (count != 2) fixed_[side.first] = fixed_[side.second] = true;
  }

  bool BendAlike(const SkinVertex& a, const SkinVertex& b) const {
    constexpr int most = 100;  // of 255
    int apart = 0;
    for (int i = 0; i < 4; ++i) {
      int weight = a.weights[i];
      for (int k = 0; k < 4; ++k)
        if (b.bones[k] == a.bones[i]) weight -= b.weights[k];
      apart += std::max(weight, 0);
    }
    return apart < most;
  }

  // In all shapes that the one has.
  bool MoveAlike(std::uint16_t one, std::uint16_t other) const {
    return std::ranges::all_of(moves_[one], [&](const auto& move) {
      const auto same = std::ranges::find(moves_[other], move.first, [](const auto& each) { return each.first; });
      const glm::vec3 beside = same == moves_[other].end() ? glm::vec3(0) : same->second;
      return glm::distance(move.second, beside) < thinnedBy;
    });
  }

  bool ShineAlike(const SkinVertex& a, const SkinVertex& b) const { return glm::dot(NormalOf(a), NormalOf(b)) > .95f; }

  bool KeepsTriangles(std::uint16_t from, std::uint16_t to) const {
    return std::ranges::all_of(around_[from], [&](std::uint32_t at) {
      return Has(at, to) || glm::dot(Outwards(at), Outwards(at, from, to)) > .8;
    });
  }

  bool MayJoin(std::uint16_t from, std::uint16_t to) const {
    const SkinVertex &a = mesh_.skin[from], &b = mesh_.skin[to];
    return BendAlike(a, b) && ShineAlike(a, b) && MoveAlike(from, to) && MoveAlike(to, from) &&
           KeepsTriangles(from, to);
  }

  Join BestFor(std::uint16_t from) const {
    Join best{double{thinnedBy} * thinnedBy, from, from};
    for (const std::uint32_t at : around_[from])
      for (const std::uint16_t to : Corners(at))
        if (const Join join{planes_[from].At(At(to)), from, to};
            to != from && join.Order() < best.Order() && MayJoin(from, to))
          best = join;
    return best;
  }

  // What touches one that has moved waits for the next round.
  bool JoinSome() {
    std::vector<Join> joins;
    for (std::size_t i = 0; i < to_.size(); ++i)
      if (const auto from = static_cast<std::uint16_t>(i); !fixed_[i] && to_[i] == from)
        if (const Join best = BestFor(from); best.to != from) joins.push_back(best);
    std::ranges::sort(joins, {}, &Join::Order);
    std::vector<bool> touched(to_.size());
    for (const Join& join : joins) {
      if (touched[join.from] || touched[join.to]) continue;
      for (const std::uint32_t at : around_[join.from])
        for (const std::uint16_t corner : Corners(at)) touched[corner] = true;
      Move(join.from, join.to);
    }
    return !joins.empty();
  }

  void Move(std::uint16_t from, std::uint16_t to) {
    to_[from] = to;
    planes_[to].Add(planes_[from]);
    for (const std::uint32_t at : std::exchange(around_[from], {})) {
      if (Has(at, to)) {
        for (const std::uint16_t corner : Corners(at)) std::erase(around_[corner], at);
      } else {
        std::replace(triangles_.begin() + at, triangles_.begin() + at + 3, from, to);
        around_[to].push_back(at);
      }
    }
  }

  const MeshData& mesh_;
  std::vector<std::uint16_t> triangles_, to_;
  std::vector<std::vector<std::uint32_t>> around_;  // each vertex: where its triangles begin
  std::vector<Planes> planes_;
  std::vector<std::vector<std::pair<std::size_t, glm::vec3>>> moves_;  // by shape
  std::vector<bool> fixed_;
};

}  // namespace

std::vector<std::uint16_t> DrawnAfar(const MeshData& mesh) {
  return Thinner(mesh).Run();
}

std::vector<SubMesh> AddThinned(const MeshData& mesh, const std::vector<SubMesh>& parts,
                                std::vector<std::uint16_t>& triangles) {
  std::vector<int> missing(mesh.skin.size());  // triangles around each vertex
  for (const std::uint16_t vertex : mesh.triangles) ++missing[vertex];
  for (const std::uint16_t vertex : triangles) --missing[vertex];
  const auto afar = [&](std::uint16_t vertex) { return missing[vertex] == 0 ? mesh.afar[vertex] : vertex; };
  std::vector<SubMesh> thinned = parts;
  for (SubMesh& part : thinned) {
    const std::uint32_t from = std::exchange(part.first, static_cast<std::uint32_t>(triangles.size()));
    for (std::uint32_t i = from; i < from + part.count; i += 3) {
      const std::uint16_t a = afar(triangles[i]), b = afar(triangles[i + 1]), c = afar(triangles[i + 2]);
      if (a != b && b != c && c != a) triangles.insert(triangles.end(), {a, b, c});
    }
    part.count = static_cast<std::uint32_t>(triangles.size()) - part.first;
  }
  return thinned;
}

}  // namespace engine
