#include "press/clips/Bake.h"

#include <cmath>
#include <functional>

#include "press/clips/Movement.h"

namespace press {

namespace {

constexpr double pumps = 27;  // degrees

// While the game moves her, a planted foot must not slide between two samples.
int SamplesPerSecond(const ClipScript& clip) {
  return clip.walk || clip.travel ? 60 : 30;
}

// Right-handed with x to her left becomes left-handed with x to her right.
glm::vec4 Turned(const glm::dquat& q) {
  return glm::vec4(q.x, -q.y, -q.z, q.w);
}
glm::vec4 Metres(const glm::dvec3& v) {
  return glm::vec4(-v.x, v.y, v.z, 0) / 100.f;
}

void DropStill(engine::Track& track) {
  const double tolerance = track.target.property == engine::Property::Turn ? glm::radians(.15) : 1e-4;
  for (const glm::vec4& key : track.keys) {
    const glm::vec4 first = track.keys.front();
    const double away = track.target.property == engine::Property::Turn
                            ? 2 * std::acos(std::min(1.f, std::abs(glm::dot(first, key))))
                            : glm::distance(first, key);
    if (away > tolerance) return;
  }
  track.keys.resize(1);
}

glm::vec4 TurnOf(const Stance& stance, std::size_t bone) {
  const int parent = stance.body.bones[bone].parent;
  const glm::dquat turn = stance.joints[bone].turn;
  return Turned(parent < 0 ? turn : glm::inverse(stance.joints[static_cast<std::size_t>(parent)].turn) * turn);
}

// One value of the clip, read off the solved figure.
struct Channel {
  engine::Target target;
  std::function<glm::vec4(double time, const Stance& flat, const Stance& heeled)> read;
};

std::vector<Channel> ChannelsOf(const Body& body, const Movement& movement) {
  using engine::Property;
  std::vector<Channel> channels;
  const auto add = [&](std::string name, Property property, auto read) {
    channels.push_back({{std::move(name), property}, read});
  };
  const std::string& root = body.bones.front().name;
  const glm::dvec3 floor(0, body.floor, 0);
  for (std::size_t i = 0; i < body.bones.size(); ++i)
    add(body.bones[i].name, Property::Turn, [=](double, const Stance& flat, const Stance&) { return TurnOf(flat, i); });
  add(root, Property::Position,
      [=](double, const Stance& flat, const Stance&) { return Metres(flat.joints[0].at - floor); });
  for (const std::string_view shape : faceShapes)
    add(std::string(shape), Property::Shape, [=, &movement](double time, const Stance&, const Stance&) {
      return glm::vec4(static_cast<float>(movement.ShapeAt(shape, time)), 0, 0, 0);
    });

  // Shoes with heels change what the legs do, and nothing else.
  const std::string heels(engine::heelTracks);
  for (std::size_t i = 0; i < body.bones.size(); ++i)
    for (const char* part : {"upperleg01", "lowerleg01", "foot", "toe"})
      if (body.bones[i].name.starts_with(part))
        add(heels + body.bones[i].name, Property::Turn,
            [=](double, const Stance&, const Stance& heeled) { return TurnOf(heeled, i); });
  add(heels + root, Property::Position,
      [=](double, const Stance&, const Stance& heeled) { return Metres(heeled.joints[0].at - floor); });
  return channels;
}

}  // namespace

engine::Clip Bake(const std::string& name, const Script& script, const BodySolver& solver) {
  const ClipScript& text = script.clips.find(name)->second;
  const Movement movement(text, script.base);
  const std::vector<Channel> channels = ChannelsOf(solver.Figure(), movement);
  engine::Clip clip;
  clip.name = name;
  clip.length = static_cast<float>(text.length);
  clip.wrap = text.loops ? engine::WrapMode::Loop : engine::WrapMode::Default;
  for (const Channel& channel : channels) clip.tracks.push_back({channel.target, {}});

  const int steps = std::max(1, static_cast<int>(std::lround(text.length * SamplesPerSecond(text))));
  for (int i = 0; i <= steps; ++i) {
    const double time = text.length * i / steps;
    const Stance flat = solver.Solve(movement.At(time)), heeled = solver.Solve(movement.At(time), pumps);
    for (std::size_t c = 0; c < channels.size(); ++c)
      clip.tracks[c].keys.push_back(channels[c].read(time, flat, heeled));
  }
  for (engine::Track& track : clip.tracks) DropStill(track);
  return clip;
}

}  // namespace press
