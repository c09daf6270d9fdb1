#include "framework/kernel/Dispatcher.h"

#include <algorithm>
#include <deque>
#include <mutex>
#include <vector>

#include "framework/kernel/Logger.h"

namespace framework {

struct Dispatcher::State {
  struct Entry {
    std::function<void()> action;
    int delay;
  };
  std::mutex mutex;
  std::deque<Entry> news;     // guarded by it
  std::vector<Entry> posted;  // the game's own

  void TakeOver(int most) {
    const std::lock_guard lock(mutex);
    for (; most != 0 && !news.empty(); --most) {
      posted.push_back(std::move(news.front()));
      news.pop_front();
    }
  }
};

Dispatcher::Dispatcher() : state_(std::make_shared<State>()) {}

void Dispatcher::Post(std::function<void()> action, int minFrameDelay) const {
  const std::lock_guard lock(state_->mutex);
  state_->news.push_back({std::move(action), std::max(minFrameDelay, 1)});
}

void Dispatcher::Work(int actionsPerIteration) const {
  state_->TakeOver(actionsPerIteration);
  std::vector<State::Entry> now, later;
  for (auto& entry : std::exchange(state_->posted, {})) (--entry.delay > 0 ? later : now).push_back(std::move(entry));
  state_->posted = std::move(later);
  for (const auto& entry : now) {
    try {
      entry.action();
    } catch (const std::exception& fault) {
      CoreLogger::LogError(LoggerModules::Tasks, "Error in Dispatcher Action: {0}", fault.what());
    }
  }
}

}  // namespace framework
