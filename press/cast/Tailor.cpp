#include "press/cast/Tailor.h"

#include <algorithm>
#include <cmath>

#include "press/cast/Body.h"

namespace press::cast {

using engine::Json;

static float Number(const Json& object, const char* key, float otherwise) {
  const Json* found = object.Find(key);
  return found ? float(found->AsNumber()) : otherwise;
}

Tailor::Tailor(const Base& base, const Sculptor& sculptor)
    : base_(base), sculptor_(sculptor), loose_(ClothSurface(base, sculptor.Default(), 3)) {
  const Surface suit = ClothSurface(base, sculptor.Default(), 10);
  suit_ = suit.at;
  away_ = Normals(suit.at, suit.triangles);
}

// ---------------------------------------------------------------- shells

// Above zero inside the garment, in decimetres from its edge.
static float Inside(const Json& cut, vec3 rest) {
  const float neck = Number(cut, "neck", 4.75f), width = Number(cut, "neckWidth", .8f);
  const float sleeve = Number(cut, "sleeve", 0), open = Number(cut, "open", 0);
  float inside = rest.y - Number(cut, "hem", 1.35f);
  inside = std::min(inside, Number(cut, "top", 9) - rest.y);
  const vec3 collar = (rest - vec3(0, 5.85f, .2f)) / vec3(width, 5.85f - neck, Number(cut, "neckBack", 1.3f));
  inside = std::min(inside, (glm::length(collar) - 1) * width);
  const bool arm = IsArm(rest);
  if (sleeve > 0)
    inside = arm ? std::min(inside, sleeve - AlongArm(rest)) : inside;
  else if (rest.y > 3.9f)
    inside =
        std::min(inside, Number(cut, "shoulder", 1.5f) + .8f * std::clamp(4.7f - rest.y, 0.f, 2.f) - std::abs(rest.x));
  else if (arm)
    inside = -1;
  if (open > 0 && rest.z > .2f)
    inside = std::min(inside, std::abs(rest.x) - open - Number(cut, "lapel", .08f) * std::clamp(rest.y - 1, 0.f, 9.f));
  return inside;
}

// How much wider than its ease the cloth hangs here.
static float Looseness(const Json& cut, vec3 rest) {
  const float leg = std::clamp((.2f - rest.y) / 7, 0.f, 1.f);
  return cut.Find("legs") ? .45f + Number(cut, "legs", 1.1f) * std::pow(leg, 1.5f) : 1;
}

Surface Tailor::Shell(const Json& cut) const {
  const float ease = Number(cut, "ease", .1f);
  Surface shell = loose_;
  const Smoother smooth(shell.at.size(), shell.triangles);
  std::vector<float> looseness;
  for (const vec3 rest : shell.rest) looseness.push_back(Looseness(cut, rest));
  for (int step = 0; step < 3; ++step) {
    const Points normals = Normals(shell.at, shell.triangles);
    for (std::size_t i = 0; i < shell.at.size(); ++i) shell.at[i] += normals[i] * (ease / 3 * looseness[i]);
    smooth(shell.at, 3);
  }
  for (int step = 0; step < 2; ++step) {
    for (std::size_t i = 0; i < shell.at.size(); ++i) {
      const float distance = glm::dot(shell.at[i] - suit_[i], away_[i]);
      shell.at[i] += away_[i] * std::max(ease * .85f * std::max(looseness[i], .5f) - distance, 0.f);
    }
    smooth(shell.at, 1, .3f);
  }
  std::vector<float> keep;
  for (const vec3 rest : shell.rest) keep.push_back(Inside(cut, rest));
  return Clip(shell, keep);
}

// Front and back lie side by side, like a paper pattern.
Draft Tailor::Lay(const Surface& shell) const {
  Draft draft;
  draft.Add(shell, 1);
  for (std::size_t i = 0; i < shell.at.size(); ++i) {
    const bool front = draft.normals[i].z > 0;
    const vec3 rest = shell.rest[i];
    draft.first[i] = {(front ? .25f : .75f) + (front ? 1 : -1) * rest.x / 20, .5f + rest.y / 20};
    draft.second[i] = vec2(.5f) + vec2(rest.x, rest.y - 2) / (10 * engine::weaveSize);
  }
  draft.tangents = Tangents(draft.at, draft.normals, draft.second, draft.triangles);
  return draft;
}

// ---------------------------------------------------------------- skirts

// Distance from the middle to a taut band around the body, for each direction.
std::vector<float> Tailor::Outline(float height, int directions, float ease) const {
  const vec2 middle(0, base_.Joint(sculptor_.Default(), "spine05").z);
  std::vector<float> reach(directions, -1e9f), radius(directions, 1e9f);
  for (std::size_t i = 0; i < loose_.at.size(); ++i) {
    const vec3 p = loose_.at[i];
    const float off = std::abs(p.y - height);
    if (off > .45f || IsArm(loose_.rest[i])) continue;
    for (int d = 0; d < directions; ++d) {
      const float angle = 2 * pi * float(d) / float(directions);
      reach[d] =
          std::max(reach[d], (p.x - middle.x) * std::sin(angle) + (p.z - middle.y) * std::cos(angle) - off * .25f);
    }
  }
  for (int d = 0; d < directions; ++d)
    for (int other = 0; other < directions; ++other)
      if (const float slant = std::cos(2 * pi * float(d - other) / float(directions)); slant > .15f)
        radius[d] = std::min(radius[d], (reach[other] + ease) / slant);
  return radius;
}

// The waist stays on the body; below it the two nearest panels share the cloth.
void Tailor::HangOnPanels(Draft& skirt) const {
  const int panel = base_.BoneIndex("skirt0"), hem = base_.BoneIndex("hem0");
  for (std::size_t i = 0; i < skirt.at.size(); ++i) {
    const vec3 p = skirt.at[i];
    const float turn = std::atan2(p.x, p.z - .17f) / (2 * pi) * skirtPanels + skirtPanels;
    const int first = int(turn) % skirtPanels, second = (first + 1) % skirtPanels;
    const float far = Step(0, 1, turn - std::floor(turn));
    const float hangs = Step(1.5f, -.15f, p.y), low = Step(-2, -4, p.y);
    const auto row = skirt.weights[i];
    for (float& weight : row) weight *= 1 - hangs;
    row[panel + first] += hangs * (1 - far) * (1 - low);
    row[panel + second] += hangs * far * (1 - low);
    row[hem + first] += hangs * (1 - far) * low;
    row[hem + second] += hangs * far * low;
  }
}

Draft Tailor::Skirt(const Json& cut) const {
  constexpr int around = 96;
  const float top = Number(cut, "top", 1.9f), length = Number(cut, "length", 4), flare = Number(cut, "flare", 1);
  const float folds = Number(cut, "folds", 9), depth = Number(cut, "depth", .16f), ease = Number(cut, "ease", .06f);
  const int rows = std::max(int(length * 5), 8) + 1;
  const float middle = base_.Joint(sculptor_.Default(), "spine05").z;
  const float hips = base_.Joint(sculptor_.Default(), "upperleg01.L").y - .1f;

  Draft skirt;
  std::vector<float> widest(around, 0);
  for (int row = 0; row < rows; ++row) {
    const float down = float(row) / float(rows - 1), y = top - down * length;
    const std::vector<float> radius = Outline(std::max(y, hips), around, ease);
    for (int i = 0; i <= around; ++i) {
      const int d = i % around;
      const float angle = 2 * pi * float(i) / around;
      if (i < around) widest[d] = std::max(widest[d], radius[d]);  // cloth hangs: never narrower than above
      const float r = widest[d] + flare * std::pow(down, 1.3f) +
                      depth * std::pow(down, 1.35f) * std::cos(folds * angle + .6f * std::sin(3 * angle));
      skirt.at.push_back({r * std::sin(angle), y, middle + r * std::cos(angle)});
      skirt.first.push_back({float(i) / around, 1 - down});
      skirt.second.push_back(
          {.5f + (angle - pi) * 1.6f / (10 * engine::weaveSize), .9f - down * length / (10 * engine::weaveSize)});
    }
  }
  skirt.triangles = Grid(around + 1, rows);
  for (Triangle& t : skirt.triangles) std::swap(t[1], t[2]);
  skirt.materials.assign(skirt.triangles.size(), 1);
  skirt.normals = WeldedNormals(skirt.at, skirt.triangles);
  skirt.tangents = Tangents(skirt.at, skirt.normals, skirt.second, skirt.triangles);
  skirt.weights = Rows(int(base_.bones.size()), skirt.at.size());
  const int waist = base_.BoneIndex("spine04"), seat = base_.BoneIndex("spine05");
  for (std::size_t i = 0; i < skirt.at.size(); ++i) {
    const float up = Step(hips, top, skirt.at[i].y);
    skirt.weights[i][waist] = up;
    skirt.weights[i][seat] = 1 - up;
  }
  HangOnPanels(skirt);
  return skirt;
}

std::vector<Draft> Tailor::Make(const std::string& id, const Json& garment) const {
  Draft draft;
  draft.name = id;
  if (const Json* shell = garment.Find("shell")) draft.Add(Lay(Shell(*shell)));
  if (const Json* skirt = garment.Find("skirt")) draft.Add(Skirt(*skirt));
  return {draft};
}

}  // namespace press::cast
