#include "press/cast/Shoes.h"

#include <algorithm>
#include <cmath>

#include "press/cast/Body.h"
#include "press/cast/Trim.h"

namespace press::cast {

using engine::Json;

namespace {

constexpr float pumps = 27;  // degrees that they tip the foot

class Cobbler {
 public:
  Cobbler(const Base& base, const Sculptor& sculptor, const Json& cut)
      : base_(base),
        cut_(cut),
        floor_(sculptor.Floor()),
        foot_(base.Joint(sculptor.Default(), "foot.L")),
        toe_(base.Joint(sculptor.Default(), "toe.L")),
        skin_(ClothSurface(base, sculptor.Default(), 5)) {
    Triangles limbs = base.limbs;
    for (const int v : Tidy(limbs, sculptor.Default().size()))
      if (sculptor.Default()[v].y < floor_ + 1.6f) feet_.push_back(sculptor.Default()[v]);
    for (const vec3 p : skin_.at)
      if (p.y < floor_ + .5f) front_ = std::max(front_, p.z), back_ = std::min(back_, p.z);
  }

  Draft Make() {
    Upper();
    for (const float side : {1.f, -1.f}) Sole(side);
    if (const float height = Number(cut_, "heel", 0); height > 0) Raise(height);
    return std::move(shoes_);
  }

 private:
  float AlongFoot(vec3 p) const { return (p.z - back_) / (front_ - back_); }  // 0 at the heel, 1 at the toes

  // Above zero on the leather.
  float Covered(vec3 p) const {
    const float along = AlongFoot(p), height = p.y - floor_, thick = Number(cut_, "sole", .1f);
    float inside = -1;
    if (const Json* shaft = cut_.Find("shaft")) {
      inside = float(shaft->AsNumber()) - height;
    } else if (!cut_["straps"].IsNull()) {
      for (const Json& strap :
           cut_["straps"].Items()) {  // place along the foot, how much it leans back, half its width
        const auto& s = strap.Items();
        const float off = along + float(s[1].AsNumber()) * height - float(s[0].AsNumber());
        inside = std::max(inside, (float(s[2].AsNumber()) - std::abs(off)) * (front_ - back_));
      }
      inside = std::min(inside, 1 - height);
      const float ankle = Number(cut_, "ankle", .9f),
                  heel = std::min(ankle - height, (.13f - along) * (front_ - back_));
      inside = std::max({inside, heel, .05f - std::abs(height - ankle)});  // round the ankle, and down behind the heel
    } else {
      // High at the heel, low beside the ankle, closed over the toes.
      const float open = Number(cut_, "open", .66f), low = Number(cut_, "low", .36f);
      const vec2 edge[] = {{0, Number(cut_, "back", .62f)},
                           {.3f, low + .06f},
                           {open - .12f, low},
                           {open, low + .25f},
                           {open + .08f, 1.4f}};
      inside = Along(edge, along) - height;
    }
    return std::min(inside, height - thick * .6f);
  }

  // Heels and toes are rounder than the surface that shoes are cut from.
  void KeepOut(Surface& upper) const {
    constexpr float gap = .03f, near = .13f;
    const Points normals = Normals(upper.at, upper.triangles);
    for (std::size_t i = 0; i < upper.at.size(); ++i) {
      vec3& p = upper.at[i];
      if (p.y > floor_ + 1.5f) continue;
      float sunk = 0;
      for (const vec3 q : feet_) {
        const float out = glm::dot(q - p, normals[i]);
        if (out + gap > sunk && out < .3f && glm::length(q - p - normals[i] * out) < near) sunk = out + gap;
      }
      p += normals[i] * sunk;
    }
  }

  void Upper() {
    Surface upper = skin_;
    const Smoother smooth(upper.at.size(), upper.triangles);
    const float ease = Number(cut_, "ease", .05f);
    for (int step = 0; step < 2; ++step) {
      const Points normals = Normals(upper.at, upper.triangles);
      for (std::size_t i = 0; i < upper.at.size(); ++i) upper.at[i] += normals[i] * (ease / 2);
      smooth(upper.at, 2, .4f);
    }
    for (int pass = 0; pass < 2; ++pass) {
      KeepOut(upper);
      smooth(upper.at, 1, .25f);
    }
    KeepOut(upper);
    upper.normals = Normals(upper.at, upper.triangles);
    upper.side.assign(upper.at.size(), 1);
    std::vector<float> keep;
    for (const vec3 p : upper.at) keep.push_back(Covered(p));
    upper = Clip(upper, keep);
    Trim(upper, [](vec3) { return true; }, {{0, -.035f}});
    Draft draft;
    draft.Add(upper, 1);
    draft.normals = upper.normals;
    for (std::size_t i = 0; i < upper.at.size(); ++i) {
      const vec3 p = upper.at[i];
      draft.first[i] = {.5f + .5f * (p.x - std::copysign(foot_.x, p.x)) / 1.2f,
                        .12f + .85f * std::clamp((p.y - floor_) / 6, 0.f, 1.f)};
      draft.second[i] = vec2(.5f) + vec2(p.x, p.y - floor_ + p.z) / (10 * engine::weaveSize);
    }
    shoes_.Add(draft);
  }

  // Under the whole foot, a little wider than it.
  void Sole(float side) {
    constexpr int around = 40;
    const float thick = Number(cut_, "sole", .1f), wide = Number(cut_, "welt", .0f) + Number(cut_, "ease", .05f);
    const vec2 middle(side * (foot_.x + toe_.x) / 2, (front_ + back_) / 2);
    std::vector<float> reach(around, -1e9f);
    for (const vec3 p : skin_.at)
      if (p.x * side > 0 && p.y < floor_ + .30f)
        for (int d = 0; d < around; ++d) {
          const float angle = 2 * pi * float(d) / around;
          reach[d] = std::max(reach[d], (p.x - middle.x) * std::sin(angle) + (p.z - middle.y) * std::cos(angle));
        }
    std::vector<vec2> outline;
    for (int d = 0; d < around; ++d) {
      const float angle = 2 * pi * float(d) / around;
      float radius = 1e9f;
      for (int other = 0; other < around; ++other)
        if (const float slant = std::cos(angle - 2 * pi * float(other) / around); slant > .1f)
          radius = std::min(radius, (reach[other] + wide) / slant);
      outline.push_back(middle + vec2(std::sin(angle), std::cos(angle)) * radius);
    }
    struct Ring {
      float height, size;
      vec2 normal;  // outwards, up
    };
    const Ring rings[] = {{0, .0f, {0, -1}},  {0, .97f, {0, -1}}, {0, .97f, {1, -.6f}}, {thick * .25f, 1, {1, 0}},
                          {thick, 1, {1, 0}}, {thick, 1, {0, 1}}, {thick, .80f, {0, 1}}};
    Draft sole;
    for (const Ring& ring : rings)
      for (const vec2 edge : outline) {
        const vec2 p = middle + (edge - middle) * ring.size, out = glm::normalize(edge - middle);
        sole.at.push_back({p.x, floor_ + ring.height, p.y});
        sole.normals.push_back(Unit({out.x * ring.normal.x, ring.normal.y, out.y * ring.normal.x}));
        sole.first.push_back({.5f + .4f * (p.x - middle.x), .05f});  // the lowest tenth of the texture colours soles
      }
    for (int r = 0; r + 1 < int(std::size(rings)); ++r)
      for (int i = 0; i < around; ++i) {
        const int a = r * around + i, b = r * around + (i + 1) % around;
        sole.triangles.insert(sole.triangles.end(), {{a, b, b + around}, {a, b + around, a + around}});
      }
    Attach(sole, side);
  }

  void Attach(Draft& piece, float side) {
    const std::string name = side > 0 ? ".L" : ".R";
    piece.second = piece.first;
    piece.tangents.assign(piece.at.size(), vec3(1, 0, 0));
    piece.materials.assign(piece.triangles.size(), 1);
    piece.weights = Rows(int(base_.bones.size()), piece.at.size());
    for (std::size_t i = 0; i < piece.at.size(); ++i) {
      const float toes = Step(toe_.z - .2f, toe_.z + .2f, piece.at[i].z);
      piece.weights[i][base_.BoneIndex("toe" + name)] = toes;
      piece.weights[i][base_.BoneIndex("foot" + name)] = 1 - toes;
    }
    shoes_.Add(piece);
  }

  // A heel stands upright once the pose has tipped the foot on its toes, by 27 degrees for pumps.
  void Raise(float height) {
    shoes_.numbers.push_back({"heels", height});
    const float tilt = glm::radians(pumps * height), from = back_ + .30f, wide = Number(cut_, "block", .07f);
    const float ball = foot_.y + std::cos(tilt) * (toe_.y - foot_.y) - std::sin(tilt) * (toe_.z - foot_.z);
    const float length =
        foot_.y + std::cos(tilt) * (floor_ - foot_.y) - std::sin(tilt) * (from - foot_.z) - (ball + floor_ - toe_.y);
    for (const float side : {1.f, -1.f}) {
      float left = 1e9f, right = -1e9f;
      for (const vec3 p : skin_.at)
        if (p.x * side > 0 && p.z < from && p.y < floor_ + .4f)
          left = std::min(left, p.x), right = std::max(right, p.x);
      Stand({(left + right) / 2, floor_ + .02f, from}, side, length, tilt, wide);
    }
  }

  void Stand(vec3 top, float side, float length, float tilt, float wide) {
    constexpr int around = 14;
    const vec2 rings[] = {{-.06f, .27f}, {.10f, .20f},  {.30f, std::max(.12f, wide)},
                          {.65f, wide},  {1.01f, wide}, {1.01f, 0}};
    const vec3 down(0, -std::cos(tilt), std::sin(tilt)), ahead(0, std::sin(tilt), std::cos(tilt));
    Draft heel;
    for (const vec2 ring : rings)
      for (int i = 0; i < around; ++i) {
        const float angle = 2 * pi * float(i) / around;
        // It leans under the foot, as the back of a heel curves forward.
        heel.at.push_back(top + down * (length * ring.x) + vec3(std::sin(angle) * ring.y, 0, 0) +
                          ahead * (std::cos(angle) * ring.y));
        heel.first.push_back({.5f, .05f});
      }
    for (int r = 0; r + 1 < int(std::size(rings)); ++r)
      for (int i = 0; i < around; ++i) {
        const int a = r * around + i, b = r * around + (i + 1) % around;
        heel.triangles.insert(heel.triangles.end(), {{a, b + around, a + around}, {a, b, b + around}});
      }
    for (Triangle& t : heel.triangles) std::swap(t[1], t[2]);
    heel.normals = Normals(heel.at, heel.triangles);
    Attach(heel, side);
  }

  const Base& base_;
  const Json& cut_;
  float floor_, front_ = -1e9f, back_ = 1e9f;
  vec3 foot_, toe_;
  Surface skin_;
  Points feet_;
  Draft shoes_;
};

}  // namespace

Draft MakeShoes(const Base& base, const Sculptor& sculptor, const Json& cut) {
  return Cobbler(base, sculptor, cut).Make();
}

Draft OnToes(Draft shoes, const Base& base, const Sculptor& sculptor) {
  const auto heels = std::ranges::find(shoes.numbers, "heels", &engine::MeshNumber::name);
  if (heels == shoes.numbers.end()) return shoes;
  const vec3 toe = base.Joint(sculptor.Default(), "toe.L");
  const float sine = std::sin(glm::radians(pumps * heels->value)),
              cosine = std::cos(glm::radians(pumps * heels->value));
  const auto tip = [&](vec3 v) { return vec3(v.x, v.y * cosine - v.z * sine, v.y * sine + v.z * cosine); };
  for (std::size_t i = 0; i < shoes.at.size(); ++i) {
    const float toes = shoes.weights[i][base.BoneIndex("toe.L")] + shoes.weights[i][base.BoneIndex("toe.R")];
    const vec3 from(shoes.at[i].x, toe.y, toe.z);
    shoes.at[i] = glm::mix(from + tip(shoes.at[i] - from), shoes.at[i], toes);
    shoes.normals[i] = Unit(glm::mix(tip(shoes.normals[i]), shoes.normals[i], toes));
  }
  return shoes;
}

}  // namespace press::cast
