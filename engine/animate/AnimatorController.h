// Which states an animator knows, which clip each plays, and when it goes from one to another by itself. An asset;
// whoever replaces clips does so in a copy of his own.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animate/Clip.h"

namespace engine {

class AnimatorController {
 public:
  struct Parameter {
    std::string name;
    bool trigger = false;  // falls back when a transition takes it
    bool value = false;    // at the start
  };
  struct Transition {
    std::string to;
    std::string when;  // a parameter; empty for none
    bool is = true;    // what the parameter must be
    float after = 0;   // the share of the state that must have passed
    float fade = 0;    // lasts this share of the new state
  };
  struct State {
    std::string name;
    std::string clip;
    float speed = 1;
    std::vector<Transition> transitions;
  };
  using FindClip = std::function<std::shared_ptr<const Clip>(const std::string& name)>;

  // { "cuts": 0.2, "parameters": { "isStop": false, "open": "trigger" }, "override": false,
  //   "states": { "walk": {}, "bow": { "clip": "designer_bow", "speed": 1, "to": [{ "state": "walk", "after": 1 }] } },
  //   "any": [{ "state": "bow", "when": "open" }], "clips": { "walk": { a clip as text } } }
  // The first state is the one it starts in. Clips that are not written here are asked for by name.
  // Throws Clip::Fault.
  static AnimatorController FromJson(const Json& json, const FindClip& find);

  const std::vector<State>& States() const { return states_; }
  const std::vector<Parameter>& Parameters() const { return parameters_; }
  const std::vector<Transition>& FromAny() const { return fromAny_; }
  const State* Find(std::string_view state) const;
  float Cuts() const { return cuts_; }  // seconds over which a hard cut is blended, unseen by the game

  // What the state plays now: the clip that replaces its own, if there is one.
  std::shared_ptr<const Clip> ClipOf(const State& state) const;
  std::vector<std::shared_ptr<const Clip>> Clips() const;

  // ---- replacing clips; the states keep their names
  struct Override {
    std::string base;
    std::shared_ptr<const Clip> clip;  // null while nothing replaces it
  };
  bool IsOverride() const { return isOverride_; }
  std::vector<Override> Overrides() const;
  bool SetOverride(std::string_view base, std::shared_ptr<const Clip> clip);  // false when it has no such clip

 private:
  struct Slot {
    std::string name;  // as the states call it
    std::shared_ptr<const Clip> own, replaced;
  };
  void ReadStates(const Json& json, const FindClip& find);
  void Check(const Json& json) const;

  std::vector<Parameter> parameters_;
  std::vector<State> states_;
  std::vector<Transition> fromAny_;
  std::vector<Slot> clips_;
  float cuts_ = 0;
  bool isOverride_ = false;
};

}  // namespace engine
