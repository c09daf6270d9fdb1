// Runs actions on the game's thread a few frames later. Any thread may post, such as one that has found an answer: it
// takes a copy, which posts to the same game and may outlive it.
#pragma once

#include <functional>
#include <memory>

namespace framework {

class Dispatcher {
 public:
  Dispatcher();

  // In the frame after this one or later, in the order of posting.
  void Post(std::function<void()> action, int minFrameDelay = 1) const;
  void Send(const std::function<void()>& action) const { action(); }  // now; what it throws is the caller's

  // Once a frame. Takes over that many of the posted ones, all when it is negative; the others begin to count later.
  void Work(int actionsPerIteration = -1) const;

 private:
  struct State;
  std::shared_ptr<State> state_;
};

}  // namespace framework
