// Runs actions a few frames later, on the game's thread.
#pragma once

#include <functional>
#include <vector>

namespace framework {

class Dispatcher {
 public:
  // In the frame after this one or later, in the order of posting.
  void Post(std::function<void()> action, int minFrameDelay = 1);
  void Work();  // once a frame

 private:
  struct Entry {
    std::function<void()> action;
    int delay;
  };
  std::vector<Entry> posted_;
};

}  // namespace framework
