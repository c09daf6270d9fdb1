#include "engine/animate/Skirt.h"

#include <cmath>
#include <limits>
#include <numbers>

#include "engine/draw/MeshData.h"

namespace engine {

namespace {

constexpr float depthStep = .05f, widest = 82;
constexpr float weight = 30, drag = 7;         // how strongly cloth falls back, and how the air holds it
constexpr float fastestFall = 160, toss = 90;  // degrees a second; so fast it can fly on after a push

// Places along thigh and shin, with the thickness there.
struct Girth {
  float place, radius;
};
constexpr Girth girths[2][4] = {{{.2f, .090f}, {.45f, .084f}, {.7f, .083f}, {1.f, .064f}},
                                {{0.f, .064f}, {.25f, .073f}, {.6f, .052f}, {1.f, .048f}}};

constexpr float belowLastRow = .02f;  // the cloth may reach so far below the last row that met some

float DepthOf(int row) {
  return depthStep * static_cast<float>(row + 1);
}

float LeanAt(const std::array<float, Skirt::depths>& lean, float depth) {
  const float at = glm::clamp(depth / depthStep - 1, 0.f, Skirt::depths - 1.f);
  const auto row = static_cast<std::size_t>(at);
  const float share = at - static_cast<float>(row);
  const bool ends = row + 1 == lean.size() || std::isnan(lean[row + 1]);
  if (ends) return share * depthStep <= belowLastRow + 1e-4f ? lean[row] : std::numeric_limits<float>::quiet_NaN();
  return glm::mix(lean[row], lean[row + 1], share);
}

// How far down the cloth reaches; 0 where there is none.
float HemOf(const std::array<float, Skirt::depths>& lean) {
  for (std::size_t row = lean.size(); row-- > 0;)
    if (!std::isnan(lean[row])) return DepthOf(static_cast<int>(row)) + belowLastRow;
  return 0;
}

float RadiusOf(const Girth (&girths)[4], float place) {
  for (int i = 1; i < 4; ++i)
    if (place < girths[i].place)
      return glm::mix(girths[i - 1].radius, girths[i].radius,
                      glm::clamp((place - girths[i - 1].place) / (girths[i].place - girths[i - 1].place), 0.f, 1.f));
  return girths[3].radius;
}

// The joint of a direction lies at a panel's or halfway between two.
template <class JointOf>
glm::vec3 Between(int direction, const JointOf& jointOf) {
  const int panel = direction / 2;
  return direction % 2 == 0 ? jointOf(panel) : (jointOf(panel) + jointOf((panel + 1) % Skirt::panels)) / 2.f;
}

}  // namespace

// How far the cloth leans outward, by the depth below the joint.
static std::array<float, Skirt::depths> LeanOfCloth(const MeshData& garment, const glm::vec3& joint, int direction) {
  constexpr float none = std::numeric_limits<float>::max();
  const glm::vec3 out = Skirt::Outward(direction), aside = glm::cross(out, glm::vec3(0, 1, 0));
  std::array<float, Skirt::depths> lean;
  lean.fill(none);
  for (const SkinVertex& vertex : garment.skin) {
    const glm::vec3 from = vertex.position - joint;
    const float reach = glm::dot(from, out);
    if (std::abs(glm::dot(from, aside)) >= .025f || reach <= -.06f) continue;
    const int above = static_cast<int>(-from.y / depthStep) - 1;  // the row over it; the next one may count it, too
    for (int row = std::max(above, 0); row < std::min(above + 2, Skirt::depths); ++row)
      if (std::abs(from.y + DepthOf(row)) < .03f) lean[row] = std::min(lean[row], reach);
  }
  for (int row = 0; row < Skirt::depths; ++row)
    lean[row] =
        lean[row] == none ? std::numeric_limits<float>::quiet_NaN() : glm::degrees(std::atan2(lean[row], DepthOf(row)));
  return lean;
}

static std::array<float, 2> ReachOfCloth(const MeshData& garment, const glm::vec3& joint, int panel) {
  const glm::vec3 out = Skirt::Outward(2 * panel), aside = glm::cross(out, glm::vec3(0, 1, 0));
  std::array<float, 2> reach{};
  for (const SkinVertex& vertex : garment.skin) {
    const glm::vec3 from = vertex.position - joint;
    if (from.y < -.03f || from.y > depthStep + .03f || std::abs(glm::dot(from, aside)) >= .025f) continue;
    float& row = reach[from.y > depthStep / 2 ? 1 : 0];
    row = std::max(row, glm::dot(from, out));
  }
  return reach;
}

glm::vec3 Skirt::Outward(int direction) {
  const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(direction) / directions;
  return {-std::sin(angle), 0, std::cos(angle)};
}

glm::quat Skirt::Opened(int panel, float degrees) {
  return glm::angleAxis(glm::radians(degrees), glm::cross(Outward(2 * panel), glm::vec3(0, 1, 0)));
}

std::optional<Skirt::Cut> Skirt::Measure(const MeshData& garment) {
  Joints joints;
  for (int part = 0; part < 2; ++part)
    for (int panel = 0; panel < panels; ++panel) {
      const std::string name = (part == 0 ? "skirt" : "hem") + std::to_string(panel);
      const auto bone = std::ranges::find(garment.bones, name, &MeshBone::name);
      if (part == 0 && bone == garment.bones.end()) return std::nullopt;
      // A short skirt has nothing that hangs on the lower panels.
      joints[part][panel] = bone == garment.bones.end() ? glm::vec3(0, -1, 0) : bone->joint;
    }
  Cut cut;
  for (int panel = 0; panel < panels; ++panel) cut.reach[panel] = ReachOfCloth(garment, joints[0][panel], panel);
  for (int part = 0; part < 2; ++part)
    for (int direction = 0; direction < directions; ++direction) {
      const glm::vec3 joint = Between(direction, [&](int panel) { return joints[part][panel]; });
      cut.lean[part][direction] = LeanOfCloth(garment, joint, direction);
    }
  return cut;
}

glm::vec3 Skirt::JointOf(int part, int panel) const {
  if (part == 0) return joints_[0][panel];
  return joints_[0][panel] + Opened(panel, angles_[0][panel]) * (joints_[1][panel] - joints_[0][panel]);
}

// How far each panel must open so that no leg comes through.
std::array<float, Skirt::panels> Skirt::Push(const std::array<Leg, 2>& legs, int part) const {
  std::array<float, directions> push;
  for (int direction = 0; direction < directions; ++direction) {
    const glm::vec3 joint = Between(direction, [&](int panel) { return JointOf(part, panel); });
    const glm::vec3 out = Outward(direction);
    const glm::vec3 aside = glm::cross(out, glm::vec3(0, 1, 0));
    const auto& lean = cut_.lean[part][direction];
    const float hem = HemOf(lean);
    push[direction] = -20;
    for (const Leg& leg : legs) {
      const glm::vec3 top = (part == 0 ? leg.hip : leg.knee) - joint,
                      way = (part == 0 ? leg.knee : leg.ankle) - joint - top;
      const auto reach = [&](const glm::vec3& from) { return glm::vec2(glm::dot(from, out), -from.y); };
      // A lifted leg meets the cloth further down than it lies below the joint.
      const auto alongCloth = [&](const glm::vec3& from) { return glm::length(reach(from)) * .97f; };
      const auto touch = [&](float place, float radius) {
        const glm::vec3 from = top + way * place;
        const glm::vec2 at = reach(from);
        if (at.y < .07f && at.x < .1f) return;                                    // beside the joint, not below it
        if (std::abs(glm::dot(from, aside)) > (part == 0 ? .13f : .25f)) return;  // past the panel
        const glm::vec2 skin =
            at + glm::vec2(at.y, -at.x) * (radius / glm::length(at));  // the side that meets the cloth
        const float angle = glm::degrees(std::atan2(skin.x, skin.y)) - LeanAt(lean, alongCloth(from));
        if (angle > push[direction]) push[direction] = angle;  // false where there is no cloth
      };
      for (const Girth& girth : girths[part]) touch(girth.place, girth.radius);
      const float from = alongCloth(top), to = alongCloth(top + way);
      const float atHem = to > from + .01f ? (hem - from) / (to - from) : 2;  // where a lifted leg comes out first
      if (atHem > 0 && atHem < 1) touch(atHem, RadiusOf(girths[part], atHem));
    }
  }
  // What pushes between two panels must move both.
  std::array<float, panels> needed, spread;
  for (int panel = 0; panel < panels; ++panel)
    needed[panel] = std::max(
        {push[2 * panel], 1.08f * push[2 * panel + 1], 1.08f * push[(2 * panel + directions - 1) % directions], -8.f});
  // Cloth spans from panel to panel.
  for (int panel = 0; panel < panels; ++panel)
    spread[panel] = std::max(needed[panel], .5f * needed[panel] + .25f * (needed[(panel + 1) % panels] +
                                                                          needed[(panel + panels - 1) % panels]));
  return spread;
}

const Skirt::Angles& Skirt::Solve(const std::array<Leg, 2>& legs, const glm::vec3& down, float seconds) {
  const bool atOnce = seconds <= 0 || !rested_;
  rested_ = true;
  for (int part = 0; part < 2; ++part) {
    const std::array<float, panels> push = Push(legs, part);
    for (int panel = 0; panel < panels; ++panel) {
      const float hang = glm::clamp(glm::degrees(std::atan2(glm::dot(down, Outward(2 * panel)), -down.y)), -8.f, 40.f);
      float &angle = angles_[part][panel], &speed = speeds_[part][panel];
      if (atOnce) {
        angle = std::max(hang, push[panel]);
        speed = 0;
      }
      const int steps = atOnce ? 0 : static_cast<int>(std::ceil(std::min(seconds, .25f) * 120));
      const float step = steps > 0 ? std::min(seconds, .25f) / static_cast<float>(steps) : 0;
      for (int i = 0; i < steps; ++i) {
        speed = std::max(speed + (weight * (hang - angle) - drag * speed) * step, -fastestFall);
        angle += speed * step;
      }
      if (angle < push[panel]) {
        speed = std::min((push[panel] - angle) / std::max(seconds, .01f), toss);
        angle = push[panel];
      }
      angle = std::min(angle, widest);
    }
  }
  return angles_;
}

// How far a panel stands off its joint. Near the hem it lets hands go softly.
float Skirt::ReachAt(int panel, float depth) const {
  const auto& [beside, above] = cut_.reach[panel];
  if (depth < 0) return glm::mix(beside, above, -depth / depthStep);
  const auto& cloth = cut_.lean[0][2 * panel];
  const float hangs = std::max(depth, depthStep), rest = LeanAt(cloth, hangs);
  const float lean = std::min(rest + angles_[0][panel], std::max(rest, 60.f));  // a peplum is nearly flat already
  const float below = hangs * std::tan(glm::radians(lean));
  const float end = glm::clamp((HemOf(cloth) - depth) / .04f, 0.f, 1.f);
  return end * (depth < depthStep ? glm::mix(beside, below, depth / depthStep) : below);
}

float Skirt::RadiusAt(const glm::vec3& point) const {
  const glm::vec3 middle = Middle(), from = point - middle;
  const float depth = joints_[0][0].y - point.y;
  if (depth < -depthStep) return 0;
  const float turn = std::atan2(-from.x, from.z) / (2 * std::numbers::pi_v<float>)*panels,
              place = turn < 0 ? turn + panels : turn;
  const int before = static_cast<int>(place) % panels;
  const auto radius = [&](int panel) {
    const glm::vec3 joint = joints_[0][panel] - middle;
    return std::hypot(joint.x, joint.z) + ReachAt(panel, depth);
  };
  const float found = glm::mix(radius(before), radius((before + 1) % panels), place - std::floor(place));
  return found > 0 ? found : 0;  // also where there is no cloth
}

}  // namespace engine
