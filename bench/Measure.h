#pragma once

#include <cstdio>
#include <ctime>
#include <string>

namespace bench {

inline double Clock(clockid_t clock) {
  timespec time{};
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Frames a second, and the processor time of one: this thread's and that of all.
template <class Frame>
void Measure(const std::string& name, int frames, Frame&& frame) {
  for (int i = 0; i < 5; ++i) frame(i);
  const double start = Clock(CLOCK_MONOTONIC), mine = Clock(CLOCK_THREAD_CPUTIME_ID),
               all = Clock(CLOCK_PROCESS_CPUTIME_ID);
  for (int i = 0; i < frames; ++i) frame(i);
  const double share = 1e3 / frames;
  std::printf("%-44s %6.0f frames/s   %5.2f ms this thread   %6.2f ms all\n", name.c_str(),
              frames / (Clock(CLOCK_MONOTONIC) - start), (Clock(CLOCK_THREAD_CPUTIME_ID) - mine) * share,
              (Clock(CLOCK_PROCESS_CPUTIME_ID) - all) * share);
}

}  // namespace bench
