#include "engine/animate/AnimatorController.h"

#include "engine/data/Json.h"

namespace engine {

namespace {

float Number(const Json& json, std::string_view name, float otherwise) {
  const Json* value = json.Find(name);
  if (!value) return otherwise;
  if (!value->IsNumber()) throw Clip::Fault("expected a number for '" + std::string(name) + "'", value->Line());
  return static_cast<float>(value->AsNumber());
}

std::vector<AnimatorController::Transition> ReadTransitions(const Json& json) {
  std::vector<AnimatorController::Transition> transitions;
  for (const Json& item : json.Items()) {
    AnimatorController::Transition transition{item["state"].AsText(), item["when"].AsText()};
    if (transition.when.starts_with('!')) {
      transition.is = false;
      transition.when.erase(0, 1);
    }
    transition.after = Number(item, "after", 0);
    transition.fade = Number(item, "fade", 0);
    transitions.push_back(std::move(transition));
  }
  return transitions;
}

}  // namespace

AnimatorController AnimatorController::FromJson(const Json& json, const FindClip& find) {
  AnimatorController controller;
  controller.cuts_ = Number(json, "cuts", 0);
  controller.isOverride_ = json["override"].AsBool();
  for (const auto& [name, value] : json["parameters"].Members()) {
    const bool trigger = value.AsText() == "trigger";
    if (!trigger && !value.IsBool()) throw Clip::Fault("expected true, false or \"trigger\"", value.Line());
    controller.parameters_.push_back({name, trigger, value.AsBool()});
  }
  controller.ReadStates(json, find);
  controller.fromAny_ = ReadTransitions(json["any"]);
  controller.Check(json);
  return controller;
}

void AnimatorController::ReadStates(const Json& json, const FindClip& find) {
  for (const auto& [name, value] : json["states"].Members()) {
    State state{name, value["clip"].IsText() ? value["clip"].AsText() : name, Number(value, "speed", 1),
                ReadTransitions(value["to"])};
    const auto known = [&](const Slot& slot) { return slot.name == state.clip; };
    if (std::none_of(clips_.begin(), clips_.end(), known)) {
      const Json* written = json["clips"].Find(state.clip);
      const auto clip = written ? std::make_shared<const Clip>(Clip::FromJson(*written, state.clip)) : find(state.clip);
      if (!clip) throw Clip::Fault("no clip is called '" + state.clip + "'", value.Line());
      clips_.push_back({state.clip, clip, nullptr});
    }
    states_.push_back(std::move(state));
  }
  if (states_.empty()) throw Clip::Fault("expected \"states\"", json.Line());
}

void AnimatorController::Check(const Json& json) const {
  const auto check = [&](const std::vector<Transition>& transitions, int line) {
    for (const Transition& transition : transitions) {
      if (!Find(transition.to)) throw Clip::Fault("no state is called '" + transition.to + "'", line);
      const auto named = [&](const Parameter& parameter) { return parameter.name == transition.when; };
      if (!transition.when.empty() && std::none_of(parameters_.begin(), parameters_.end(), named))
        throw Clip::Fault("no parameter is called '" + transition.when + "'", line);
    }
  };
  for (const State& state : states_) check(state.transitions, json["states"][state.name].Line());
  check(fromAny_, json["any"].Line());
}

const AnimatorController::State* AnimatorController::Find(std::string_view state) const {
  for (const State& known : states_)
    if (known.name == state) return &known;
  return nullptr;
}

std::shared_ptr<const Clip> AnimatorController::ClipOf(const State& state) const {
  for (const Slot& slot : clips_)
    if (slot.name == state.clip) return slot.replaced ? slot.replaced : slot.own;
  return nullptr;
}

std::vector<std::shared_ptr<const Clip>> AnimatorController::Clips() const {
  std::vector<std::shared_ptr<const Clip>> clips;
  for (const Slot& slot : clips_) clips.push_back(slot.replaced ? slot.replaced : slot.own);
  return clips;
}

std::vector<AnimatorController::Override> AnimatorController::Overrides() const {
  std::vector<Override> overrides;
  if (!isOverride_) return overrides;
  for (const Slot& slot : clips_) overrides.push_back({slot.name, slot.replaced});
  return overrides;
}

bool AnimatorController::SetOverride(std::string_view base, std::shared_ptr<const Clip> clip) {
  for (Slot& slot : clips_)
    if (slot.name == base) {
      slot.replaced = std::move(clip);
      return true;
    }
  return false;
}

}  // namespace engine
