/*
 * Runs a stack of playing states, the newest on top, each fading in over those below. Advance
 * moves them all, collects the events of the top one, follows at most one transition and then
 * drops what is fully covered. Evaluate samples the rest from the bottom up into a pose that is
 * kept between calls. New states enter through Begin, and the stack is never empty after
 * construction, which the many uses of its back rely on.
 */
#include "engine/animate/Playback.h"

#include <cmath>

namespace engine {

namespace {

constexpr std::size_t maxLayers = 4;  // of fades into fades

// The events between two moments of a clip, in the order they are met.
std::vector<std::string> Passed(const Clip& clip, double from, double to, bool withStart) {
  std::multimap<double, std::string> met;
  const double low = std::min(from, to), high = std::max(from, to);
  const double period = clip.wrap == WrapMode::PingPong ? 2. * clip.length : clip.length;
  const auto meet = [&](double time, const std::string& name) {
    // The moment at from was already reported by the move before, so it counts only when the state
    // has just begun.
    const auto inside = [&](double moment) { return moment >= low && moment <= high && (withStart || moment != from); };
    if (!clip.Repeats()) {
      if (inside(time)) met.emplace(time, name);
      return;
    }
    // Starts at the first repeat not before low: with a period of 2, an event at 0.5 and a move
    // from 1.9 to 4.6, pass 1 gives 2.5 and pass 2 gives 4.5.
    for (double pass = std::ceil((low - time) / period); time + pass * period <= high; ++pass)
      if (inside(time + pass * period)) met.emplace(time + pass * period, name);
  };
  for (const ClipEvent& event : clip.events) {
    meet(event.time, event.name);
    // The way back meets an event again, at 3.5 for one at 0.5 in a length of 2. At either end
    // both meetings are the same moment, so it must not be added twice.
    const bool turnsBack = clip.wrap == WrapMode::PingPong && event.time > 0 && event.time < clip.length;
    if (turnsBack) meet(period - event.time, event.name);
  }
  std::vector<std::string> names;
  for (auto& event : met) names.push_back(std::move(event.second));
  if (from > to) std::reverse(names.begin(), names.end());
  return names;
}

}  // namespace

Playback::Playback(std::shared_ptr<const AnimatorController> controller) : controller_(std::move(controller)) {
  assert(!controller_->states.IsEmpty());
  for (const auto& [name, value] : controller_->flags) parameters_[name] = value;
  for (const std::string& name : controller_->triggers) parameters_[name] = false;
  Begin(*controller_->states.begin(), 0, 0, true);
}

bool Playback::Play(std::string_view state, float normalizedTime) {
  const StateEntry* found = Find(state);
  if (found) Begin(*found, normalizedTime, controller_->cuts, true);
  return found;
}

bool Playback::CrossFade(std::string_view state, float share, float normalizedTime) {
  const StateEntry* found = Find(state);
  if (found) Begin(*found, normalizedTime, share * controller_->ClipOf(found->second)->length, false);
  return found;
}

const Playback::StateEntry* Playback::Find(std::string_view state) const {
  for (const StateEntry& entry : controller_->states)
    if (entry.first == state) return &entry;
  return nullptr;
}

void Playback::Begin(const StateEntry& state, float normalizedTime, float fade, bool hidden) {
  // What was never seen needs no blending away.
  if (!playing_.empty() && !playing_.back().begun) playing_.pop_back();
  Playing next{&state, controller_->ClipOf(state.second)};
  next.time = static_cast<double>(normalizedTime) * next.clip->length;
  next.fade = playing_.empty() ? 0 : std::max(0.f, fade);
  next.hidden = hidden;
  playing_.push_back(std::move(next));
  // The lowest layer is given up; Evaluate then lays the next one down at full weight.
  if (playing_.size() > maxLayers) playing_.erase(playing_.begin());
}

void Playback::Set(std::string_view parameter, bool value) {
  if (const auto found = parameters_.find(parameter); found != parameters_.end()) found->second = value;
}

bool Playback::Get(std::string_view parameter) const {
  const auto found = parameters_.find(parameter);
  return found != parameters_.end() && found->second;
}

std::vector<std::string> Playback::Advance(float seconds) {
  std::vector<std::string> passed;
  for (Playing& playing : playing_) {
    Move(playing, seconds, &playing == &playing_.back() ? &passed : nullptr);
    // Fades count plain seconds, whatever the speed, so they end even while the clip stands still.
    playing.faded += seconds;
  }
  FollowTransitions();
  // Whatever lies below one that is fully there is out of sight.
  for (std::size_t i = playing_.size(); i-- > 1;)
    if (playing_[i].begun && playing_[i].Weight() >= 1) {
      playing_.erase(playing_.begin(), playing_.begin() + static_cast<std::ptrdiff_t>(i));
      break;
    }
  return passed;
}

void Playback::Move(Playing& playing, float seconds, std::vector<std::string>* passed) const {
  const double from = playing.time, length = playing.clip->length;
  playing.time += static_cast<double>(seconds) * speed_ * playing.state->second.speed;
  // A clip resting at its end no longer moves, so an event there is not met again.
  if (!playing.clip->Repeats()) playing.time = std::clamp(playing.time, 0., length);
  if (passed) *passed = Passed(*playing.clip, from, playing.time, !playing.begun);
  playing.begun = true;
}

// The state's own transitions come before those from any state, and the first that is due wins.
// The second list skips the state that already plays, which would otherwise keep starting anew.
void Playback::FollowTransitions() {
  for (const AnimatorTransition& transition : playing_.back().state->second.to)
    if (IsDue(transition)) return Follow(transition);
  for (const AnimatorTransition& transition : controller_->any)
    if (transition.state != State() && IsDue(transition)) return Follow(transition);
}

bool Playback::IsDue(const AnimatorTransition& transition) const {
  if (transition.after > 0 && NormalizedTime() < transition.after) return false;
  const std::string_view when = transition.when;
  return when.empty() || (when.starts_with('!') ? !Get(when.substr(1)) : Get(when));
}

void Playback::Follow(const AnimatorTransition& transition) {
  // Left set, the trigger could fire again at the next Advance.
  if (controller_->IsTrigger(transition.when)) Set(transition.when, false);
  transition.fade > 0 ? CrossFade(transition.state, transition.fade) : Play(transition.state);
}

void Playback::Settle() {
  // Without the layers below, the new state is the lowest and gets full weight. A visible
  // crossfade is left to run.
  if (playing_.back().hidden) playing_.erase(playing_.begin(), playing_.end() - 1);
}

const Pose& Playback::Evaluate() {
  for (std::size_t i = 0; i < playing_.size(); ++i) {
    const Playing& playing = playing_[i];
    // Eases the fade at both ends: a quarter of the way weighs about 0.16, half weighs 0.5.
    const float part = i == 0 ? 1 : playing.Weight(), weight = part * part * (3 - 2 * part);
    if (weight > 0) Sample(*playing.clip, SlotsOf(playing.clip), playing.clip->Fold(playing.time), weight, pose_);
  }
  return pose_;
}

// Binds a clip on first use and remembers its slots. The reference holds only until another clip
// is bound.
const std::vector<std::uint32_t>& Playback::SlotsOf(const std::shared_ptr<const Clip>& clip) {
  for (const Bound& bound : bound_)
    if (bound.clip == clip) return bound.slots;
  return bound_.emplace_back(clip, pose_.Bind(*clip)).slots;
}

float Playback::NormalizedTime() const {
  return static_cast<float>(playing_.back().time / playing_.back().clip->length);
}

}  // namespace engine
