// Clips of cameras, panels and props, as people write them:
//   { "length": 2, "wrap": "Loop",
//     "tracks": { "Rig/Look": { "position": [[0, 0, 1, 5], [1.5, 0, 1, 2, "out"]], "alpha": [[0, 1]] } },
//     "events": [[2, "OnOpened"]] }
// A key is its time, the value, and how it is reached. "scale" also takes one number for all three axes.
#include <cmath>

#include "engine/animate/Clip.h"
#include "engine/animate/Curve.h"
#include "engine/data/Json.h"

namespace engine {

namespace {

constexpr float samplesPerSecond = 60;

struct Kind {
  std::string_view name;
  Property property;
  std::size_t numbers;
};
constexpr Kind kinds[] = {{"position", Property::Position, 3}, {"angles", Property::Angles, 3},
                          {"scale", Property::Scale, 3},       {"alpha", Property::Alpha, 1},
                          {"shape", Property::Shape, 1}};

constexpr std::pair<std::string_view, WrapMode> wraps[] = {{"Default", WrapMode::Default},
                                                           {"Once", WrapMode::Once},
                                                           {"Loop", WrapMode::Loop},
                                                           {"PingPong", WrapMode::PingPong},
                                                           {"ClampForever", WrapMode::ClampForever}};

WrapMode ReadWrap(const Json& json) {
  if (json.IsNull()) return WrapMode::Default;
  for (const auto& [name, wrap] : wraps)
    if (json.AsText() == name) return wrap;
  throw Clip::Fault("expected Default, Once, Loop, PingPong or ClampForever", json.Line());
}

double ReadTime(const Json& json, double after) {
  if (!json.IsNumber() || json.AsNumber() < after) throw Clip::Fault("expected a time that is not before the last", json.Line());
  return json.AsNumber();
}

// One curve for each number of the value.
std::vector<Curve> ReadCurves(const Json& keys, const Kind& kind) {
  std::vector<std::vector<Curve::Key>> curves(kind.numbers);
  double last = 0;
  for (const Json& key : keys.Items()) {
    std::vector<Json> parts = key.Items();
    Ease ease = Ease::Smooth;
    if (!parts.empty() && parts.back().IsText()) {
      const auto named = EaseByName(parts.back().AsText());
      if (!named) throw Clip::Fault("expected in, out, snap, linear or step", parts.back().Line());
      ease = *named;
      parts.pop_back();
    }
    if (kind.property == Property::Scale && parts.size() == 2) parts.resize(4, parts[1]);
    if (parts.size() != kind.numbers + 1)
      throw Clip::Fault("a key of '" + std::string(kind.name) + "' is its time and " + std::to_string(kind.numbers) +
                            (kind.numbers == 1 ? " number" : " numbers"),
                        key.Line());
    const double time = ReadTime(parts.front(), &key == keys.Items().data() ? 0 : std::nextafter(last, 1e9));
    for (std::size_t i = 0; i < kind.numbers; ++i) {
      if (!parts[i + 1].IsNumber()) throw Clip::Fault("expected a number", parts[i + 1].Line());
      curves[i].push_back({time, parts[i + 1].AsNumber(), ease});
    }
    last = time;
  }
  if (curves.front().empty()) throw Clip::Fault("expected a list of keys", keys.Line());
  std::vector<Curve> made;
  for (auto& curve : curves) made.emplace_back(std::move(curve), Curve::Ends::Hold);
  return made;
}

struct Drawn {
  Target target;
  std::vector<Curve> curves;
};

std::vector<Drawn> ReadTracks(const Json& tracks) {
  std::vector<Drawn> drawn;
  for (const auto& [path, properties] : tracks.Members())
    for (const auto& [name, keys] : properties.Members()) {
      const auto kind = std::find_if(std::begin(kinds), std::end(kinds), [&](const Kind& k) { return k.name == name; });
      if (kind == std::end(kinds))
        throw Clip::Fault("expected position, angles, scale, alpha or shape, found '" + name + "'", keys.Line());
      drawn.push_back({{path, kind->property}, ReadCurves(keys, *kind)});
    }
  return drawn;
}

Track Sampled(const Drawn& drawn, float length) {
  const auto at = [&](double time) {
    glm::vec4 value(0);
    for (std::size_t i = 0; i < drawn.curves.size(); ++i)
      value[static_cast<int>(i)] = static_cast<float>(drawn.curves[i].At(time));
    return value;
  };
  if (drawn.curves.front().Keys().size() == 1) return {drawn.target, {at(0)}};
  const int steps = std::max(1, static_cast<int>(std::ceil(length * samplesPerSecond)));
  Track track{drawn.target, {}};
  for (int i = 0; i <= steps; ++i) track.keys.push_back(at(static_cast<double>(length) * i / steps));
  return track;
}

}  // namespace

Clip Clip::FromJson(const Json& json, std::string_view name) {
  Clip clip;
  clip.name = name;
  clip.wrap = ReadWrap(json["wrap"]);
  const std::vector<Drawn> tracks = ReadTracks(json["tracks"]);
  double end = 0;
  for (const Drawn& track : tracks) end = std::max(end, track.curves.front().Keys().back().time);
  for (const Json& event : json["events"].Items()) {
    if (event.Items().size() != 2 || !event.Items()[1].IsText())
      throw Fault("an event is its time and its name", event.Line());
    const double last = clip.events.empty() ? 0 : clip.events.back().time;
    clip.events.push_back({static_cast<float>(ReadTime(event.Items()[0], last)), event.Items()[1].AsText()});
    end = std::max<double>(end, clip.events.back().time);
  }
  const Json& length = json["length"];
  clip.length = static_cast<float>(length.IsNull() ? end : length.AsNumber());
  if (clip.length <= 0 || clip.length > 3600) throw Fault("expected a length in seconds", json.Line());
  for (const Drawn& track : tracks) clip.tracks.push_back(Sampled(track, clip.length));
  return clip;
}

}  // namespace engine
