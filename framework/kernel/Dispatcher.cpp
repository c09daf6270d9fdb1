#include "framework/kernel/Dispatcher.h"

#include <algorithm>

#include "framework/kernel/Logger.h"

namespace framework {

void Dispatcher::Post(std::function<void()> action, int minFrameDelay) {
  posted_.push_back({std::move(action), std::max(minFrameDelay, 1)});
}

void Dispatcher::Work() {
  std::vector<Entry> now, later;  // taken out first: actions may post again
  for (Entry& entry : std::exchange(posted_, {})) (--entry.delay > 0 ? later : now).push_back(std::move(entry));
  posted_ = std::move(later);
  for (const Entry& entry : now) {
    try {
      entry.action();
    } catch (const std::exception& fault) {
      CoreLogger::LogError(LoggerModules::Tasks, "Error in Dispatcher Action: {0}", fault.what());
    }
  }
}

}  // namespace framework
