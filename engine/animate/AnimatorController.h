// Which states an animator knows, which clip each plays, and when it goes from one to another by itself. An asset;
// whoever replaces clips does so in a copy of his own. As content has it:
//
//   { "cuts": 0.2, "flags": { "isStop": false }, "triggers": ["bow"],
//     "states": { "walk": { "to": [{ "state": "stop", "when": "isStop" }] }, "stop": { "clip": "designer_stop" } },
//     "any": [{ "state": "bow", "when": "bow", "fade": 0.1 }], "clips": { "bow": { "tracks": { ... } } } }
//
// It starts in the first state. A state plays the clip of its name unless it says otherwise; clips that are not
// written beside the states are assets.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animate/Clip.h"
#include "engine/data/Record.h"

namespace engine {

struct AnimatorTransition {
  std::string state;  // where it leads
  std::string when;   // a flag or trigger that must be set, or with ! before it not set; empty for none
  float after = 0;    // the share of the state that must have passed
  float fade = 0;     // lasts this share of the new state
  FIELDS(AnimatorTransition, state, when, after, fade)
};

struct AnimatorState {
  std::string clip;
  float speed = 1;
  std::vector<AnimatorTransition> to;
  FIELDS(AnimatorState, clip, speed, to)
};

class AnimatorController {
 public:
  using FindClip = std::function<std::shared_ptr<const Clip>(const std::string& name)>;

  // What is wrong goes into the reading. States without a clip are left out.
  AnimatorController(const Json& json, const FindClip& find, Reading& reading);

  float cuts = 0;  // seconds over which a hard cut is blended, unseen by the game
  OrderedMap<std::string, bool> flags;
  std::vector<std::string> triggers;  // fall back when a transition takes them
  OrderedMap<std::string, AnimatorState> states;
  std::vector<AnimatorTransition> any;  // from wherever it is

  bool IsTrigger(std::string_view name) const;

  // What the state plays now: the clip that replaces its own, if there is one.
  const std::shared_ptr<const Clip>& ClipOf(const AnimatorState& state) const;
  std::vector<std::shared_ptr<const Clip>> Clips() const;

  // ---- replacing clips at run time; the states keep their names
  struct Override {
    std::string base;
    std::shared_ptr<const Clip> clip;  // null while nothing replaces it
  };
  bool replaceable = false;
  std::vector<Override> Overrides() const;  // none unless it is replaceable
  void SetOverride(const std::string& base, std::shared_ptr<const Clip> clip);

  FIELDS(AnimatorController, cuts, flags, triggers, states, any, clips, replaceable)

 private:
  struct Slot {
    std::shared_ptr<const Clip> own, replaced;
  };
  void FindClips(const Json& json, const FindClip& find, Reading& reading);
  void Check(const std::vector<AnimatorTransition>& transitions, const Json& at, Reading& reading) const;

  OrderedMap<std::string, Json> clips;  // as written beside the states
  OrderedMap<std::string, Slot> slots_;
};

}  // namespace engine
