// Work for tasks: an action can begin again any number of times, also while it runs, and estimates how far it is. And
// routines made of several.
//
//   EnumerableAction::Action<int> count{CountGuests, [this] { return guests_; }, 3, "counting"};
//   const auto counting = factory.FromEnumerableAction(count);
#pragma once

#include <functional>
#include <limits>
#include <string>
#include <vector>

#include "framework/kernel/Fwd.h"

namespace framework {

namespace EnumerableAction {

inline constexpr int unknownIterations = std::numeric_limits<int>::max();

template <class T = void>
struct Action {
  engine::RoutineFactory actionFactory;
  std::function<T()> resultGetter = {};  // asked when a run has finished
  int estimatedIterations = unknownIterations;
  std::string name = {};

  Routine Run() const { return actionFactory(); }
  template <class ResultHandler>
  Routine Run(ResultHandler handler) const {  // which gets the result
    return RunFor(actionFactory, resultGetter, std::move(handler));
  }

 private:
  template <class ResultHandler>
  static Routine RunFor(engine::RoutineFactory work, std::function<T()> getter, ResultHandler handler) {
    co_await work();
    handler(getter());
  }
};

Routine WrapAction(std::function<void()> action);                  // in its first step
Routine FromActions(std::vector<std::function<void()>> actions);   // one a frame
Routine Serialize(std::vector<engine::RoutineFactory> actions);    // each is made when the one before is over
Routine Parallelize(std::vector<engine::RoutineFactory> actions);  // a step of each a frame, whatever time they ask for

}  // namespace EnumerableAction

// A routine that somebody steps by hand, with those that it waits for.
class SteppedRoutine {
 public:
  explicit SteppedRoutine(Routine routine) { waiting_.push_back(std::make_shared<Routine>(std::move(routine))); }

  // Runs to the next wait that is not for another routine; false when all is over. An exception passes to the routine
  // that waits, and out of the last one.
  bool Step();
  const Routine::Wait& Current() const { return waiting_.back()->Current(); }
  bool IsMet();  // whether it may go on, if it waits for something else than time

 private:
  std::vector<std::shared_ptr<Routine>> waiting_;  // each for the one behind it
  std::exception_ptr passed_;                      // what a condition has thrown
};

// Runs it to its end within the call. No time passes for it, so one that needs frames is dropped after very many steps:
// false then.
bool RunAtOnce(Routine routine);

}  // namespace framework
