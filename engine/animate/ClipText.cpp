// Clips of cameras, panels and props, as people write them:
//   { "wrap": "Loop", "length": 2,
//     "tracks": { "Rig/Look": { "position": [[0, 0, 1, 5], [1.5, 0, 1, 2, "out"]], "alpha": [[0, 1]] } },
//     "events": [[2, "OnOpened"]] }
// A key is its time, the value, and how it is reached. "scale" also takes one number for all three axes.
#include <cmath>

#include "engine/animate/Clip.h"
#include "engine/animate/Curve.h"

namespace engine {

namespace {

constexpr float samplesPerSecond = 60;

struct Kind {
  std::string_view name;
  Property property;
  std::size_t numbers;
};
constexpr Kind kinds[] = {{"position", Property::Position, 3},
                          {"angles", Property::Angles, 3},
                          {"scale", Property::Scale, 3},
                          {"alpha", Property::Alpha, 1},
                          {"shape", Property::Shape, 1}};

struct Key {
  double time = 0;
  std::vector<double> value;
  Arrival arrival = Arrival::Smooth;
};

std::optional<Key> ReadKey(const Json& json, const Kind& kind, Reading& reading) {
  std::vector<Json> parts = json.Items();
  Key key;
  if (!parts.empty() && parts.back().IsText()) {
    const auto arrival = ArrivalByName(parts.back().AsText());
    if (!arrival) reading.Report(parts.back(), "expected in, out, snap, linear or step");
    key.arrival = arrival.value_or(Arrival::Smooth);
    parts.pop_back();
  }
  if (kind.property == Property::Scale && parts.size() == 2) parts.resize(4, parts[1]);
  if (parts.size() != kind.numbers + 1 ||
      !std::all_of(parts.begin(), parts.end(), [](auto& p) { return p.IsNumber(); })) {
    reading.Report(json,
                   "expected the time and " + std::to_string(kind.numbers) + " numbers for " + std::string(kind.name));
    return std::nullopt;
  }
  key.time = parts.front().AsNumber();
  for (std::size_t i = 1; i < parts.size(); ++i) key.value.push_back(parts[i].AsNumber());
  return key;
}

// One curve for each number of the value.
struct Drawn {
  Target target;
  std::vector<Curve> curves;
  double End() const { return curves.front().Keys().back().time; }
};

void ReadTrack(const std::string& path, const Kind& kind, const Json& json, std::vector<Drawn>& drawn,
               Reading& reading) {
  std::vector<std::vector<Curve::Key>> curves(kind.numbers);
  for (const Json& item : json.Items()) {
    const auto key = ReadKey(item, kind, reading);
    if (!key) return;
    const double last = curves.front().empty() ? -1 : curves.front().back().time;
    if (key->time < 0 || key->time <= last) return reading.Report(item, "expected a time after that of the last key");
    for (std::size_t i = 0; i < kind.numbers; ++i) curves[i].push_back({key->time, key->value[i], key->arrival});
  }
  if (curves.front().empty()) return reading.Report(json, "expected a list of keys");
  Drawn& track = drawn.emplace_back(Target{path, kind.property});
  for (auto& curve : curves) track.curves.emplace_back(std::move(curve), Curve::Ends::Hold);
}

std::vector<Drawn> ReadTracks(const Json& json, Reading& reading) {
  std::vector<Drawn> drawn;
  for (const auto& [path, properties] : json.Members())
    for (const auto& [name, keys] : properties.Members()) {
      const auto kind = std::find_if(std::begin(kinds), std::end(kinds), [&](const Kind& k) { return k.name == name; });
      if (kind == std::end(kinds))
        reading.Report(keys, "expected position, angles, scale, alpha or shape, found \"" + name + '"');
      else
        ReadTrack(path, *kind, keys, drawn, reading);
    }
  return drawn;
}

std::vector<ClipEvent> ReadEvents(const Json& json, Reading& reading) {
  std::vector<ClipEvent> events;
  for (const Json& item : json.Items()) {
    const auto& parts = item.Items();
    const float last = events.empty() ? 0 : events.back().time;
    if (parts.size() != 2 || !parts[0].IsNumber() || !parts[1].IsText() || parts[0].AsNumber() < last)
      reading.Report(item, "expected a time, not before the last event, and a name");
    else
      events.push_back({static_cast<float>(parts[0].AsNumber()), parts[1].AsText()});
  }
  return events;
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

std::shared_ptr<Clip> Clip::FromJson(const Json& json, const std::string& name, Reading& reading) {
  const std::size_t before = reading.problems.size();
  auto clip = std::make_shared<Clip>();
  clip->name = name;
  engine::Read(clip->wrap, json["wrap"], reading);
  clip->events = ReadEvents(json["events"], reading);
  const std::vector<Drawn> tracks = ReadTracks(json["tracks"], reading);
  if (!clip->events.empty()) clip->length = clip->events.back().time;
  for (const Drawn& track : tracks) clip->length = std::max(clip->length, static_cast<float>(track.End()));
  engine::Read(clip->length, json["length"], reading);
  if (clip->length <= 0 || clip->length > 600) reading.Report(json, "expected a length between 0 and 600 seconds");
  if (reading.problems.size() > before) return nullptr;
  for (const Drawn& track : tracks) clip->tracks.push_back(Sampled(track, clip->length));
  return clip;
}

}  // namespace engine
