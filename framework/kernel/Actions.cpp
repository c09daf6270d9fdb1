#include "framework/kernel/Actions.h"

namespace framework {

using engine::NextFrame;
using engine::RoutineFactory;
using Kind = Routine::Wait::Kind;

bool SteppedRoutine::Step() {
  while (!waiting_.empty()) {
    const std::shared_ptr<Routine> last = waiting_.back();
    if (passed_) last->PassError(std::exchange(passed_, nullptr));
    bool goesOn = false;
    try {
      goesOn = last->Step();
    } catch (...) {
      passed_ = std::current_exception();
    }
    if (!goesOn) {
      waiting_.pop_back();
    } else if (last->Current().kind == Kind::Routine) {
      waiting_.push_back(last->Current().routine);
    } else {
      return true;
    }
  }
  if (passed_) std::rethrow_exception(std::exchange(passed_, nullptr));
  return false;
}

bool SteppedRoutine::IsMet() {
  const Routine::Wait& wait = Current();
  if (wait.kind == Kind::Running) return !wait.running.IsRunning();
  if (wait.kind != Kind::Until) return true;
  try {
    return wait.met();
  } catch (...) {
    passed_ = std::current_exception();  // the routine gets it where it waits
    return true;
  }
}

bool RunAtOnce(Routine routine) {
  constexpr int most = 1'000'000;
  SteppedRoutine work(std::move(routine));
  for (int i = 0; i < most; ++i)
    if (work.IsMet() && !work.Step()) return true;
  return false;
}

Routine EnumerableAction::WrapAction(std::function<void()> action) {
  action();
  co_return;
}

Routine EnumerableAction::FromActions(std::vector<std::function<void()>> actions) {
  for (const auto& action : actions) {
    action();
    co_await NextFrame{};
  }
}

Routine EnumerableAction::Serialize(std::vector<RoutineFactory> actions) {
  for (const RoutineFactory& action : actions) co_await action();
}

Routine EnumerableAction::Parallelize(std::vector<RoutineFactory> actions) {
  std::vector<SteppedRoutine> running;
  for (const RoutineFactory& action : actions) running.emplace_back(action());
  while (!running.empty()) {
    std::erase_if(running, [](SteppedRoutine& routine) { return routine.IsMet() && !routine.Step(); });
    co_await NextFrame{};
  }
}

}  // namespace framework
