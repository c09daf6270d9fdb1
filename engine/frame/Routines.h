// Runs all routines: who waits for what, and whose turn it is. A routine belongs to a component and ends when the
// component's object is switched off or destroyed.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/frame/Routine.h"

namespace engine {

class Clock;
class Component;

class Routines {
 public:
  explicit Routines(const Clock& clock) : clock_(clock) {}
  ~Routines();

  Running Start(Component& owner, Routine routine);
  void StopAllOf(const Component& owner);

  void ResumeDue();       // those whose frame, time or condition has come
  void ResumeFrameEnd();  // those that wait for the end of this frame
  std::size_t Count() const { return all_.size(); }

 private:
  bool IsDue(const Run& run) const;
  void Advance(const std::shared_ptr<Run>& run);
  void Resume(bool frameEnd);

  const Clock& clock_;
  std::vector<std::shared_ptr<Run>> all_;  // in order of start
  std::int64_t frameEnds_ = 0;
};

}  // namespace engine
