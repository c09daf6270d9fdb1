#include "press/clips/Bake.h"

#include <cmath>

#include "press/clips/Movement.h"

namespace press {

namespace {

// A planted foot must not slide between two samples; faces and hands need less.
int SamplesPerSecond(const ClipScript& clip, const Movement& movement) {
  return clip.walk ? 60 : movement.Steps() ? 30 : 15;
}

// Right-handed with x to her left becomes left-handed with x to her right.
glm::vec4 Turned(const glm::dquat& q) { return glm::vec4(q.x, -q.y, -q.z, q.w); }
glm::vec4 Metres(const glm::dvec3& v) { return glm::vec4(-v.x, v.y, v.z, 0) / 100.f; }

void DropStill(engine::Track& track, double tolerance) {
  for (const glm::vec4& key : track.keys) {
    const glm::vec4 first = track.keys.front();
    const double away = track.target.property == engine::Property::Turn
                            ? 2 * std::acos(std::min(1.f, std::abs(glm::dot(first, key))))
                            : glm::distance(first, key);
    if (away > tolerance) return;
  }
  track.keys.resize(1);
}

}  // namespace

engine::Clip Bake(const std::string& name, const Script& script, const BodySolver& solver) {
  const ClipScript& text = script.clips.find(name)->second;
  const Movement movement(text, script.base);
  engine::Clip clip;
  clip.name = name;
  clip.length = static_cast<float>(text.length);
  clip.wrap = text.loops ? engine::WrapMode::Loop : engine::WrapMode::Default;

  const Body& body = solver.Figure();
  for (const Body::Bone& bone : body.bones) clip.tracks.push_back({{bone.name, engine::Property::Turn}, {}});
  clip.tracks.push_back({{body.bones.front().name, engine::Property::Position}, {}});
  for (const std::string_view shape : faceShapes)
    clip.tracks.push_back({{std::string(shape), engine::Property::Shape}, {}});

  const int steps = std::max(1, static_cast<int>(std::lround(text.length * SamplesPerSecond(text, movement))));
  for (int i = 0; i <= steps; ++i) {
    const double time = text.length * i / steps;
    const Stance stance = solver.Solve(movement.At(time));
    auto track = clip.tracks.begin();
    for (std::size_t b = 0; b < body.bones.size(); ++b) {
      const int parent = body.bones[b].parent;
      const glm::dquat above = parent < 0 ? glm::dquat(1, 0, 0, 0) : stance.joints[static_cast<std::size_t>(parent)].turn;
      (track++)->keys.push_back(Turned(glm::inverse(above) * stance.joints[b].turn));
    }
    (track++)->keys.push_back(Metres(stance.joints.front().at - glm::dvec3(0, body.floor, 0)));
    for (const std::string_view shape : faceShapes)
      (track++)->keys.push_back(glm::vec4(static_cast<float>(movement.ShapeAt(shape, time)), 0, 0, 0));
  }
  for (engine::Track& track : clip.tracks)
    DropStill(track, track.target.property == engine::Property::Turn ? glm::radians(.15) : 1e-4);
  return clip;
}

}  // namespace press
