#include "press/cast/Shoes.h"

#include <algorithm>
#include <cmath>

#include "press/cast/Body.h"
#include "press/cast/Tailor.h"

namespace press::cast {

using engine::Json;

// A thin heel below the back of the foot, standing upright once the foot is tipped.
static Draft Stiletto(const Base& base, const char* side, vec3 top, float length, float tilt) {
  constexpr int around = 12;
  constexpr vec2 rings[] = {{-.35f, .24f}, {.22f, .15f}, {.6f, .085f}, {1.14f, .07f}};  // share of the length, radius
  const vec3 down(0, -std::cos(tilt), std::sin(tilt)), ahead(0, std::sin(tilt), std::cos(tilt));
  Draft heel;
  for (const vec2 ring : rings)
    for (int i = 0; i < around; ++i) {
      const float angle = 2 * pi * float(i) / around;
      heel.at.push_back(top + down * (length * ring.x) + vec3(std::sin(angle) * ring.y, 0, 0) +
                        ahead * (std::cos(angle) * ring.y));
    }
  for (int r = 0; r + 1 < int(std::size(rings)); ++r)
    for (int i = 0; i < around; ++i) {
      const int a = r * around + i, b = r * around + (i + 1) % around;
      heel.triangles.insert(heel.triangles.end(), {{a, b + around, a + around}, {a, b, b + around}});
    }
  heel.normals = Normals(heel.at, heel.triangles);
  heel.tangents.assign(heel.at.size(), vec3(1, 0, 0));
  heel.first.assign(heel.at.size(), vec2(.5f));
  heel.second = heel.first;
  heel.materials.assign(heel.triangles.size(), 1);
  heel.weights = Rigid(heel.at.size(), int(base.bones.size()), base.BoneIndex(std::string("foot.") + side));
  return heel;
}

Draft MakeShoes(const Base& base, const Sculptor& sculptor, const Json& cut, Heel* heel) {
  const float floor = sculptor.Floor();
  const vec3 foot = base.Joint(sculptor.Default(), "foot.L"), toe = base.Joint(sculptor.Default(), "toe.L");
  Surface shoe = ClothSurface(base, sculptor.Default(), 4);
  const Points normals = Normals(shoe.at, shoe.triangles);
  float front = -1e9f, back = 1e9f;
  for (std::size_t i = 0; i < shoe.at.size(); ++i) {
    shoe.at[i] += normals[i] * .045f;
    if (shoe.at[i].y < floor + .6f) front = std::max(front, shoe.at[i].z), back = std::min(back, shoe.at[i].z);
  }
  std::vector<float> keep;
  for (const vec3 p : shoe.at) {  // open over the instep, high at heel and toes
    const float along = (p.z - foot.z) / (front - foot.z);
    keep.push_back(floor + .40f + .34f * Step(.35f, -.1f, along) + .16f * Step(.7f, 1, along) - p.y);
  }
  shoe = Clip(shoe, keep);
  for (vec3& p : shoe.at)
    if (p.y < floor + .14f) p.y = floor + .02f;
  Draft draft;
  draft.Add(shoe, 1);

  if (const float degrees = Number(cut, "heel", 0); degrees > 0) {
    const float tilt = glm::radians(degrees), from = back + .26f;
    const float ball = foot.y + std::cos(tilt) * (toe.y - foot.y) - std::sin(tilt) * (toe.z - foot.z);
    const float length =
        foot.y + std::cos(tilt) * (floor - foot.y) - std::sin(tilt) * (from - foot.z) - (ball + floor - toe.y);
    for (const float side : {1.f, -1.f}) {
      float sum = 0, count = 0;
      for (const vec3 p : shoe.at)
        if (p.x * side > 0 && p.z < from) sum += p.x, ++count;
      draft.Add(Stiletto(base, side > 0 ? "L" : "R", {sum / std::max(count, 1.f), floor + .04f, from}, length, tilt));
    }
    *heel = {degrees, (toe.y - ball) / 10};
  }
  return draft;
}

}  // namespace press::cast
