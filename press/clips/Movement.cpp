/*
 * Turns a clip's keys into one curve for each channel and puts together what the body does at a
 * moment. The constructor completes the keys, builds the curves from them and then looks for steps
 * in the same keys. At works on one set of channels in a fixed order: curves, then steps, which
 * overwrite the places of the feet, then the travel taken off, then the gait, and last the layers
 * added on top. ShapeAt serves the face apart from all this.
 */
#include "press/clips/Movement.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>

#include "press/clips/Gait.h"

namespace press {

namespace {

constexpr double pi = std::numbers::pi;

// How many seconds each part follows the hips. This alone makes her look alive; the eyes go ahead.
double Delay(std::string_view channel) {
  // Only the text before the first dot counts, so "arm.l.elbow" is read .09 s late. The eyes'
  // negative delay reads their curve .06 s ahead. Hips, feet and knees have no entry and keep the
  // clip's own time.
  constexpr std::pair<std::string_view, double> delays[] = {{"chest", .04}, {"shoulder", .05}, {"head", .07},
                                                            {"arm", .09},   {"hand", .13},     {"eyes", -.06}};
  for (const auto& [part, delay] : delays)
    if (channel.substr(0, channel.find('.')) == part) return delay;
  return 0;
}

double Get(const Channels& channels, const std::string& name) {
  const auto found = channels.find(name);
  return found == channels.end() ? 0 : found->second;
}

constexpr const char* places[] = {".out", ".fwd", ".turn"};

// Makes the keys cover the whole clip, each with the base channels that it doesn't set itself;
// insert leaves those it does. A clip of 2 s with keys at 0 and 1 gets a third at 2: the first
// pose again if it loops, else the last one held.
std::vector<ClipScript::Key> FullKeys(const ClipScript& clip, const Channels& base) {
  std::vector<ClipScript::Key> keys = clip.keys;
  if (keys.empty()) keys.push_back({});
  for (ClipScript::Key& key : keys) key.pose.insert(base.begin(), base.end());
  if (keys.back().time < clip.length - 1e-6)
    keys.push_back({clip.length, clip.loops ? keys.front().pose : keys.back().pose});
  return keys;
}

}  // namespace

Movement::Movement(const ClipScript& clip, const Channels& base) : clip_(clip) {
  // These are copies, so the clip keeps its own numbers. Say a foot goes from fwd 10 to 0 while
  // she travels 10 cm: both keys now hold 10, FindSteps sees no step, and At takes the travel off
  // again.
  std::vector<ClipScript::Key> keys = FullKeys(clip, base);
  // While the game moves her, a planted foot stays where it is on the floor.
  for (ClipScript::Key& key : keys)
    for (const char* foot : {"foot.l.fwd", "foot.r.fwd"}) key.pose[foot] += Gone(key.time);

  std::set<std::string> names;
  for (const ClipScript::Key& key : keys)
    for (const auto& channel : key.pose) names.insert(channel.first);
  const auto ends = clip.loops ? engine::Curve::Ends::Loop : engine::Curve::Ends::Hold;
  for (const std::string& name : names) {
    std::vector<engine::Curve::Key> curve;
    // A channel that this key doesn't name counts as 0 here, so it fades in or out between keys.
    for (const ClipScript::Key& key : keys) curve.push_back({key.time, Get(key.pose, name), key.arrival});
    curves_.emplace(name, engine::Curve(std::move(curve), ends));
  }
  for (const ClipScript::Shape& shape : clip.shapes)
    shapes_.emplace_back(shape.name, engine::Curve(shape.keys, engine::Curve::Ends::Hold));
  FindSteps(keys);
}

void Movement::FindSteps(const std::vector<ClipScript::Key>& keys) {
  for (std::size_t i = 0; i + 1 < keys.size(); ++i) {
    const Channels &from = keys[i].pose, &to = keys[i + 1].pose;
    const auto moves = [&](const std::string& foot) {
      return std::any_of(std::begin(places), std::end(places), [&](const char* place) {
        return std::abs(Get(from, foot + place) - Get(to, foot + place)) > .3;
      });
    };
    const bool left = moves("foot.l"), right = moves("foot.r");
    // The foot that carries less goes first.
    const std::string first = Get(to, "hips.x") < 0 ? "foot.l" : "foot.r";
    for (const std::string foot : {"foot.l", "foot.r"}) {
      if (!(foot == "foot.l" ? left : right)) continue;
      Step step{keys[i].time, keys[i + 1].time, .12, .88, from, to};
      // With keys 1 s apart and both feet moving, the first travels from 0 to .55 s and the second
      // from .45 to 1 s. A foot alone takes .12 to .88, or 0 to .8 when the clip travels.
      if (left && right) {
        step.lift = foot == first ? 0 : .45;
        step.settle = foot == first ? .55 : 1;
      } else if (clip_.travel) {
        step.lift = 0;
        step.settle = .8;
      }
      steps_[foot].push_back(std::move(step));
    }
  }
}

// The foot rests, travels in a small arc, and rests again.
void Movement::Take(const Step& step, const std::string& foot, double time, Channels& channels) {
  // Keys rise strictly in time, so this never divides by 0.
  const double part = (time - step.begin) / (step.end - step.begin);
  const double u = (std::clamp(part, step.lift, step.settle) - step.lift) / (step.settle - step.lift);
  const double eased = u * u * u * (u * (6 * u - 15) + 10);
  double way = 0;
  for (const char* place : places) {
    const double from = Get(step.from, foot + place), to = Get(step.to, foot + place);
    channels[foot + place] = from + (to - from) * eased;
    way += std::abs(to - from) * (place == std::string_view(".turn") ? .4 : 1);
  }
  const auto arc = [](double phase) { return std::pow(std::sin(pi * phase), 2); };
  // A way of 10 lifts the foot by 2.8 at the top of the arc, and 4 is the most. What the pose
  // lifts already counts against it: at 5 nothing is added.
  double& up = channels[foot + ".up"];
  up += std::min(4., .6 + .22 * way) * arc(u) * std::max(0., 1 - up / 5);
  channels[foot + ".heel"] +=
      9 * arc(std::min(1., u * 1.4)) * (std::min(1., way / 8) + 4 * std::clamp((way - 25) / 30, 0., 1.));
}

double Movement::Gone(double time) const {
  if (!clip_.travel) return 0;
  // She starts at twice the mean speed and slows to a stop: of 100 cm in 2 s, 75 are behind her
  // after 1 s.
  const double part = std::min(time / clip_.travel->seconds, 1.);
  return clip_.travel->distance * part * (2 - part);
}

Channels Movement::At(double time) const {
  Channels channels;
  for (const auto& [name, curve] : curves_) channels[name] = curve.At(time - Delay(name));
  for (const auto& [foot, steps] : steps_)
    for (const Step& step : steps)
      if (step.begin <= time && time < step.end) Take(step, foot, time, channels);
  for (const char* foot : {"foot.l.fwd", "foot.r.fwd"}) channels[foot] -= Gone(time);

  double phase = 0;
  if (clip_.walk) {
    phase = time / clip_.walk->gait.cycle + clip_.walk->phase;
    StepInGait(clip_.walk->gait, phase, channels);
  }
  for (const ClipScript::Layer& layer : clip_.layers) {
    // A layer with 0 cycles in a clip without a gait stands still, since the phase stays 0.
    const double turns = layer.cycles == 0 ? phase : time / clip_.length * layer.cycles;
    for (const Swing& swing : layer.swings)
      channels[swing.channel] += layer.amount * swing.size * std::cos(2 * pi * swing.times * (turns - swing.peak));
  }
  return channels;
}

double Movement::ShapeAt(std::string_view shape, double time) const {
  double weight = 0;
  // One shape may have several curves, as each blink is its own; the strongest counts.
  for (const auto& [name, curve] : shapes_)
    if (name == shape) weight = std::max(weight, curve.At(time));
  return weight;
}

}  // namespace press
