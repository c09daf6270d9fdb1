// What an animator does about time: which state plays, how far it is, what fades into what, and which events passed.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animate/AnimatorController.h"
#include "engine/animate/Pose.h"

namespace engine {

class Playback {
 public:
  // Starts in the first state.
  explicit Playback(std::shared_ptr<const AnimatorController> controller);

  // Both begin the state anew, even if it is playing, and answer false if there is none. The fade lasts a share of
  // the new state's length.
  bool Play(std::string_view state, float normalizedTime = 0);
  bool CrossFade(std::string_view state, float share, float normalizedTime = 0);

  void Set(std::string_view parameter, bool value);  // a trigger stays set until a transition takes it
  bool Get(std::string_view parameter) const;
  void SetSpeed(float speed) { speed_ = speed; }  // may be 0 or negative
  float Speed() const { return speed_; }

  // Moves on and answers the events that were passed, each once a pass.
  std::vector<std::string> Advance(float seconds);
  // Ends the hidden blending of cuts, for whoever wants the state itself at once.
  void Settle();
  const Pose& Evaluate();

  const std::string& State() const { return playing_.back().state->first; }
  const std::shared_ptr<const Clip>& CurrentClip() const { return playing_.back().clip; }
  float NormalizedTime() const;  // counts on through the passes of a clip that repeats; others rest at 1
  bool InTransition() const { return !playing_.back().hidden && playing_.back().Weight() < 1; }

 private:
  using StateEntry = OrderedMap<std::string, AnimatorState>::Entry;
  struct Playing {
    const StateEntry* state = nullptr;
    std::shared_ptr<const Clip> clip;
    double time = 0;  // in the clip, through all its passes
    float fade = 0, faded = 0;
    bool hidden = true;
    bool begun = false;  // events at the very start are still due
    float Weight() const { return fade > 0 ? std::min(1.f, faded / fade) : 1; }
  };
  struct Bound {
    std::shared_ptr<const Clip> clip;
    std::vector<std::uint32_t> slots;
  };

  void Begin(const StateEntry& state, float normalizedTime, float fade, bool hidden);
  const StateEntry* Find(std::string_view state) const;
  void Move(Playing& playing, float seconds, std::vector<std::string>* passed) const;
  void FollowTransitions();
  bool IsDue(const AnimatorTransition& transition) const;
  void Follow(const AnimatorTransition& transition);
  const std::vector<std::uint32_t>& SlotsOf(const std::shared_ptr<const Clip>& clip);

  std::shared_ptr<const AnimatorController> controller_;
  std::vector<Playing> playing_;  // each fades in over those before it
  std::map<std::string, bool, std::less<>> parameters_;
  std::vector<Bound> bound_;
  Pose pose_;
  float speed_ = 1;
};

}  // namespace engine
