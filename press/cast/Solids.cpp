#include "press/cast/Solids.h"

#include <algorithm>
#include <cmath>

namespace press::cast {

Draft Tube(const Points& path, const std::function<float(float, float)>& radius, int around) {
  const int rows = int(path.size());
  Draft tube;
  vec3 side(1, 0, 0);
  for (int r = 0; r < rows; ++r) {
    const vec3 along = Unit(path[std::min(r + 1, rows - 1)] - path[std::max(r - 1, 0)]);
    side = side - along * glm::dot(side, along);
    side = glm::length(side) > 1e-3f ? Unit(side) : Unit(glm::cross(along, vec3(0, 1, .1f)));
    const vec3 other = glm::cross(along, side);
    for (int i = 0; i <= around; ++i) {
      const float angle = 2 * pi * float(i % around) / float(around), t = float(r) / float(rows - 1);
      const vec3 out = side * std::cos(angle) + other * std::sin(angle);
      tube.at.push_back(path[r] + out * radius(t, angle));
      tube.first.push_back({float(i) / float(around), 1 - t});
      tube.tangents.push_back(along);
    }
  }
  tube.triangles = Grid(around + 1, rows);
  tube.normals = WeldedNormals(tube.at, tube.triangles);
  return tube;
}

Draft Ball(vec3 middle, vec3 radii, int around) {
  const int rows = around / 2 + 1;
  Draft ball;
  for (int r = 0; r < rows; ++r)
    for (int i = 0; i <= around; ++i) {
      const float up = pi * float(r) / float(rows - 1), angle = 2 * pi * float(i % around) / float(around);
      const vec3 out(std::sin(up) * std::sin(angle), std::cos(up), std::sin(up) * std::cos(angle));
      ball.at.push_back(middle + out * radii);
      ball.normals.push_back(Unit(out / radii));
      ball.tangents.push_back({std::cos(angle), 0, -std::sin(angle)});
      ball.first.push_back({float(i) / float(around), 1 - float(r) / float(rows - 1)});
    }
  ball.triangles = Grid(around + 1, rows);
  for (Triangle& t : ball.triangles) std::swap(t[1], t[2]);
  return ball;
}

Draft& Fasten(Draft& body, const Base& base, std::string_view bone) {
  body.second = body.first;
  body.materials.assign(body.triangles.size(), 1);
  body.weights = Rigid(body.at.size(), int(base.bones.size()), base.BoneIndex(bone));
  return body;
}

}  // namespace press::cast
