#include "press/cast/Figure.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "press/cast/Source.h"

namespace press::cast {

Recipe ReadRecipe(const engine::Json& object) {
  Recipe recipe;
  for (const auto& [target, weight] : object.Members()) recipe[target] = float(weight.AsNumber());
  return recipe;
}

Recipe operator+(Recipe recipe, const Recipe& more) {
  for (const auto& [target, weight] : more) recipe[target] += weight;
  return recipe;
}

// ---------------------------------------------------------------- the base mesh

Base::Base(engine::MeshData source) : source_(std::move(source)) {
  for (const auto& shape : source_.shapes) targets_[shape.name] = &shape;
  for (const auto& bone : source_.bones) bones.push_back(bone.name);
  parents.resize(bones.size(), -1);
  for (const auto& list : source_.cuts) {
    std::string name = list.name;
    if (const auto parent = name.rfind(' '); name.starts_with("joint ")) {
      const int bone = BoneIndex(name.substr(6, parent - 6));
      if (parent + 1 < name.size()) parents[bone] = BoneIndex(name.substr(parent + 1));
      name.resize(parent);
    }
    lists_[name] = list.vertices;
  }
  for (const char* panel : {"skirt", "hem"})
    for (int i = 0; i < skirtPanels; ++i) {
      parents.push_back(BoneIndex(panel == std::string_view("skirt") ? "root" : "skirt" + std::to_string(i)));
      bones.push_back(panel + std::to_string(i));
    }

  weights = Rows(int(bones.size()), source_.skin.size());
  for (std::size_t v = 0; v < source_.skin.size(); ++v) {
    const engine::SkinVertex& vertex = source_.skin[v];
    rest.push_back(vertex.position);
    float sum = 0;
    for (const std::uint8_t weight : vertex.weights) sum += weight;
    for (int k = 0; k < 4; ++k) weights[v][vertex.bones[k]] += vertex.weights[k] / std::max(sum, 1.f);
  }
  for (const auto& part : source_.parts) {
    Triangles& triangles = part.material == "head" ? head : part.material == "limbs" ? limbs : cloth;
    for (std::uint32_t i = part.first; i < part.first + part.count; i += 3)
      triangles.push_back({source_.triangles[i], source_.triangles[i + 1], source_.triangles[i + 2]});
  }
  lids.assign(lists_["lids"].begin(), lists_["lids"].end());
  lips.assign(lists_["lips"].begin(), lists_["lips"].end());
}

Triangles Base::Skin() const {
  Triangles skin = head;
  Append(skin, limbs, 0);
  return skin;
}

Surface Base::Part(const Triangles& triangles, const Points& at, std::vector<int>* vertices) const {
  Surface part;
  part.triangles = triangles;
  const std::vector<int> used = Tidy(part.triangles, at.size());
  part.at = Pick(at, used);
  part.rest = Pick(rest, used);
  part.weights = Pick(weights, used);
  if (vertices) *vertices = used;
  return part;
}

Points Base::Morph(const Recipe& recipe) const {
  Points at = rest;
  const auto add = [&](const std::string& name, float weight) {
    const auto target = targets_.find(name);
    if (IsRefused(name)) throw std::runtime_error("\"" + name + "\" shapes what clothes cover and is never used");
    if (target == targets_.end()) throw std::runtime_error("the base mesh has no target \"" + name + "\"");
    for (const auto& offset : target->second->offsets) at[offset.vertex] += weight * offset.position;
  };
  for (const auto& [name, weight] : recipe) {
    if (!name.starts_with('*')) {
      add(name, weight);
      continue;
    }
    const auto slash = name.find('/');
    for (const char* side : {"l-", "r-"}) add(name.substr(1, slash) + side + name.substr(slash + 1), weight);
  }
  return at;
}

Points Base::Offsets(const Recipe& recipe) const {
  Points offsets = Morph(recipe);
  for (std::size_t i = 0; i < offsets.size(); ++i) offsets[i] -= rest[i];
  return offsets;
}

vec3 Base::Middle(const Points& at, const std::string& list) const {
  const auto& vertices = lists_.at(list);
  vec3 sum(0);
  for (const std::uint32_t v : vertices) sum += at[v];
  return sum / float(vertices.size());
}
vec3 Base::Joint(const Points& at, std::string_view bone) const {
  return Middle(at, "joint " + std::string(bone));
}
vec3 Base::Tip(const Points& at, std::string_view bone) const {
  return Middle(at, "tip " + std::string(bone));
}

int Base::BoneIndex(std::string_view bone) const {
  const auto found = std::ranges::find(bones, bone);
  if (found == bones.end()) throw std::runtime_error("there is no bone \"" + std::string(bone) + "\"");
  return int(found - bones.begin());
}

std::vector<float> Base::Share(std::initializer_list<std::string_view> starts) const {
  std::vector<float> share(rest.size(), 0);
  for (std::size_t b = 0; b < bones.size(); ++b)
    if (std::ranges::any_of(starts, [&](std::string_view start) { return bones[b].starts_with(start); }))
      for (std::size_t v = 0; v < share.size(); ++v) share[v] += weights[v][b];
  return share;
}

// ---------------------------------------------------------------- our proportions

Sculptor::Sculptor(const Base& base, const Recipe& build, const Recipe& face)
    : base_(base), build_(build), face_(face), skin_(base.rest.size(), base.Skin()) {
  for (const vec3 offset : base.Offsets({{"*ears/ear-size-big", 1.f}}))
    ears_.push_back(Step(.04f, .12f, glm::length(offset)));
  default_ = Proportions(face);
  eye_ = base.Joint(default_, "eye.L");
  chin_ = 1e9f;
  const std::vector<float> head = base.Share({"head", "eye"});
  for (const Triangle& t : base.head)
    if (head[t[0]] > .5f && head[t[1]] > .5f && head[t[2]] > .5f)
      for (const int v : t) chin_ = std::min(chin_, default_[v].y);
  Doll(default_);

  floor_ = 1e9f;
  for (const Triangle& t : base.cloth)
    for (const int v : t) floor_ = std::min(floor_, default_[v].y);
  floor_ -= .06f;
  const vec3 eye = base.Joint(default_, "eye.L"), neck = base.Joint(default_, "head");
  for (const vec3 p : default_)
    mask_.push_back((1 - Step(eye.y + .10f, eye.y + .22f, p.y)) * Step(neck.z + .05f, neck.z + .55f, p.z) *
                    Step(neck.y - .75f, neck.y - .35f, p.y));
}

Points Sculptor::Shape(const Recipe& more) const {
  Points at = Proportions(face_ + more);
  Doll(at);
  return at;
}

// Larger eyes and head, a slim figure and long legs.
Points Sculptor::Proportions(const Recipe& face) const {
  constexpr float eyes = 1.42f, headSize = 1.2f, slim = .91f, legs = 1.12f;
  Points at = base_.Morph(build_ + face);
  const vec3 centres[] = {base_.Joint(at, "eye.L"), base_.Joint(at, "eye.R")};
  for (const vec3 eye : centres)
    for (vec3& p : at) {
      const vec3 d = p - eye;
      p += d * ((eyes - 1) * (1 - Step(.135f, .69f, glm::length(d * vec3(1, 1.15f, .9f))))) * vec3(1, 1.05f, .35f);
    }
  const vec3 neck = base_.Joint(at, "head");
  const float hip = base_.Joint(at, "upperleg01.L").y, ankle = base_.Joint(at, "foot.L").y;
  for (vec3& p : at) {
    if (std::abs(p.x) < 1.3f) p += (p - neck) * ((headSize - 1) * Step(neck.y - .5f, neck.y + .35f, p.y));
    const float width = 1 - (1 - slim) * (1 - Step(neck.y - 1.6f, neck.y - .7f, p.y));
    const float below = std::clamp(hip - p.y, 0.f, hip - ankle);
    p = {p.x * width, p.y - below * (legs - 1) * Step(0, 1, below), p.z * width};
  }
  return at;
}

// The width of an even outline from temple to chin, over the height above the eyes: as the base mesh has it, and ours.
static constexpr vec2 outlineNow[] = {{-1, .34f},   {-.9f, .36f}, {-.8f, .43f}, {-.7f, .50f}, {-.6f, .57f},
                                      {-.5f, .66f}, {-.4f, .72f}, {-.3f, .78f}, {-.2f, .83f}, {-.1f, .83f},
                                      {0, .79f},    {.3f, .78f},  {.6f, .77f}};
static constexpr vec2 outlineWanted[] = {{-1, .34f},    {-.9f, .37f},  {-.8f, .46f},  {-.7f, .55f},  {-.6f, .62f},
                                         {-.5f, .675f}, {-.4f, .715f}, {-.3f, .745f}, {-.2f, .765f}, {-.1f, .775f},
                                         {0, .78f},     {.3f, .78f},   {.6f, .77f}};

void Sculptor::Doll(Points& at) const {
  EnlargeEyes(at);
  CalmFace(at);
  for (vec3& p : at) p.y -= .16f * Step(4.95f, 5.75f, p.y);
  PlainChest(at);
  for (vec3& p : at)
    if (std::abs(p.x) < 1.3f) p += (p - vec3(0, 5.75f, .35f)) * (.08f * Step(5.25f, 5.9f, p.y));
}

// And a shorter lower face on a slim neck.
void Sculptor::EnlargeEyes(Points& at) const {
  constexpr float eyes = 1.82f, lowerFace = .98f;
  for (vec3& p : at) {
    const float side = p.x < 0 ? -1 : 1;
    const vec3 d = p - eye_ * vec3(side, 1, 1);
    const float near = (1 - Step(.15f, .85f, glm::length(d * vec3(1, 1.1f, .8f)))) * Step(0, .22f, std::abs(p.x)) *
                       Step(-.3f, .4f, p.z);
    const float inner = 1 - Step(.52f, .80f, std::abs(p.x));
    p += d * near * (eyes - 1) * vec3(inner, 1.1f, .1f);
    p.y += std::clamp(eye_.y - .1f - p.y, 0.f, eye_.y - .1f - chin_) * (1 - lowerFace) *
           Step(chin_ - 1.1f, chin_ - .1f, p.y);
    if (std::abs(p.x) < .8f) {
      const float neck = Step(5.0f, 5.45f, p.y) * Step(6.05f, 5.65f, p.y);
      p.x *= 1 - .18f * neck;
      p.z -= (p.z - .25f) * .08f * neck;
    }
  }
}

// One even outline and a smile. Features stay crisp while the skin between them is smoothed.
void Sculptor::CalmFace(Points& at) const {
  std::vector<float> calm(at.size()), front(at.size());
  for (std::size_t i = 0; i < at.size(); ++i) {
    vec3& p = at[i];
    const float y = p.y - eye_.y, x = std::abs(p.x);
    front[i] = Step(-.2f, .5f, p.z);
    p.x *= 1 + (Along(outlineWanted, y) / Along(outlineNow, y) - 1) * Step(.22f, .55f, x) * front[i];
    const vec2 q(std::abs(p.x), y);
    const float smile = Spot(q - vec2(0, -.60f), {.36f, .17f}, 2) * front[i];
    const float corner = std::clamp(q.x / .22f, 0.f, 1.2f);
    p.y += (.15f * corner * corner - .035f) * smile;
    p.x *= 1 + .30f * smile;
    p.z += .11f * Spot(q - vec2(0, -1.06f), {.40f, .22f}, 1.5f) * front[i];  // the chin
    calm[i] = front[i] * (1 - Spot(q - vec2(.42f, 0), {.34f, .24f}, 2)) *
              (1 - Spot(q - vec2(0, -.62f), {.27f, .09f}, 2)) * (1 - Spot(q - vec2(0, -.16f), {.23f, .25f}, 2)) *
              Step(-2.0f, -1.6f, y) * Step(1.0f, .6f, y) * (1 - ears_[i]);
  }
  Points soft = at;
  skin_(soft, 16);
  for (std::size_t i = 0; i < at.size(); ++i) {
    at[i] += (soft[i] - at[i]) * calm[i];
    at[i].z += .015f * Spot(vec2(at[i].x, at[i].y - eye_.y + .27f), {.12f, .13f}, 2) * front[i];
  }
}

// Plain under clothes: the surface that they are made from spans from rib to rib.
void Sculptor::PlainChest(Points& at) const {
  std::vector<int> vertices;
  const Surface cloth = base_.Part(base_.cloth, at, &vertices);
  const Smoother smooth(cloth.at.size(), cloth.triangles);
  Points full = cloth.at;
  smooth(full, 40);
  for (std::size_t i = 0; i < full.size(); ++i) {
    const vec3 p = cloth.at[i];
    full[i] = {p.x, p.y, std::max(full[i].z + .04f, p.z)};
  }
  smooth(full, 30);
  for (std::size_t i = 0; i < full.size(); ++i) {
    vec3& p = at[vertices[i]];
    const float chest =
        Step(1.9f, 2.6f, p.y) * Step(4.9f, 4.3f, p.y) * Step(.2f, .6f, p.z) * Step(1.45f, 1.1f, std::abs(p.x));
    p.z += (full[i].z + .02f - p.z) * chest;
  }
}

std::vector<Bone> Sculptor::Skeleton() const {
  std::vector<Bone> skeleton;
  for (std::size_t i = 0; i < base_.bones.size(); ++i) {
    Bone bone{base_.bones[i], base_.parents[i]};
    const bool skirt = bone.name.starts_with("skirt"), hem = bone.name.starts_with("hem");
    if (skirt || hem) {
      const float angle = 2 * pi * float(bone.name.back() - '0') / skirtPanels;
      const vec2 radius = skirt ? vec2(.95f, .75f) : vec2(1.25f, 1.15f);
      bone.joint = {radius.x * std::sin(angle), skirt ? skirtJoint : hemJoint, .17f + radius.y * std::cos(angle)};
      bone.tip = bone.joint - vec3(0, 1, 0);
    } else {
      bone.joint = base_.Joint(default_, bone.name);
      bone.tip = base_.Tip(default_, bone.name);
    }
    skeleton.push_back(bone);
  }
  return skeleton;
}

}  // namespace press::cast
