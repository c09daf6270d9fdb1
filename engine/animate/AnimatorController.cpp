#include "engine/animate/AnimatorController.h"

namespace engine {

AnimatorController::AnimatorController(const Json& json, const FindClip& find, Reading& reading) {
  Read(*this, json, reading);
  FindClips(json, find, reading);
  for (const auto& [name, state] : states) Check(state.to, json["states"][name], reading);
  Check(any, json["any"], reading);
  if (states.IsEmpty()) reading.Report(json, "expected states that play something");
}

void AnimatorController::FindClips(const Json& json, const FindClip& find, Reading& reading) {
  std::vector<std::string> silent;
  for (auto& [name, state] : states) {
    if (state.clip.empty()) state.clip = name;
    if (slots_.Has(state.clip)) continue;
    std::shared_ptr<const Clip> clip;
    if (const Json* written = clips.Find(state.clip)) {
      clip = Clip::FromJson(*written, state.clip, reading);
    } else {
      clip = find(state.clip);
      if (!clip) reading.Report(json["states"][name], "there is no clip \"" + state.clip + "\"");
    }
    if (clip)
      slots_[state.clip].own = std::move(clip);
    else
      silent.push_back(name);
  }
  for (const std::string& name : silent) states.Erase(name);
}

void AnimatorController::Check(const std::vector<AnimatorTransition>& transitions, const Json& at,
                               Reading& reading) const {
  for (const AnimatorTransition& transition : transitions) {
    const std::string name = transition.when.substr(transition.when.starts_with('!') ? 1 : 0);
    if (!states.Has(transition.state)) reading.Report(at, "there is no state \"" + transition.state + "\"");
    if (!name.empty() && !flags.Has(name) && !IsTrigger(name))
      reading.Report(at, "there is no flag or trigger \"" + name + "\"");
  }
}

bool AnimatorController::IsTrigger(std::string_view name) const {
  return std::find(triggers.begin(), triggers.end(), name) != triggers.end();
}

const std::shared_ptr<const Clip>& AnimatorController::ClipOf(const AnimatorState& state) const {
  const Slot& slot = *slots_.Find(state.clip);
  return slot.replaced ? slot.replaced : slot.own;
}

std::vector<std::shared_ptr<const Clip>> AnimatorController::Clips() const {
  std::vector<std::shared_ptr<const Clip>> all;
  for (const auto& [name, slot] : slots_) all.push_back(slot.replaced ? slot.replaced : slot.own);
  return all;
}

std::vector<AnimatorController::Override> AnimatorController::Overrides() const {
  std::vector<Override> overrides;
  if (replaceable)
    for (const auto& [name, slot] : slots_) overrides.push_back({name, slot.replaced});
  return overrides;
}

void AnimatorController::SetOverride(const std::string& base, std::shared_ptr<const Clip> clip) {
  if (Slot* slot = slots_.Find(base)) slot->replaced = std::move(clip);
}

}  // namespace engine
