/*
 * Converts a timer's interval between its stored text and ticks; text that lacks any of hours,
 * minutes or seconds counts as no time at all.
 */
#include "studio/tools/TimerData.h"

#include <fmt/core.h>

#include <cstdio>

namespace studio {

using engine::Ticks;
using namespace std::chrono;

Ticks PavoTimerData::IntervalTime() const {
  int days = 0, hour = 0, minute = 0;
  double second = 0;
  // A point before the first colon ends the days, a later one begins the fraction: "1.02:03:04.5"
  // has both. Days are subtracted from the count, so both forms must read 3.
  const bool hasDays = IntervalString.find('.') < IntervalString.find(':');
  const int read = hasDays ? std::sscanf(IntervalString.c_str(), "%d.%d:%d:%lf", &days, &hour, &minute, &second) - 1
                           : std::sscanf(IntervalString.c_str(), "%d:%d:%lf", &hour, &minute, &second);
  if (read != 3) return Ticks(0);
  return Ticks(hours(24 * days + hour)) + Ticks(minutes(minute)) + engine::TicksOf(second);
}

void PavoTimerData::SetIntervalTime(Ticks interval) {
  const auto whole = duration_cast<seconds>(interval).count();
  IntervalString = fmt::format("{:02}:{:02}:{:02}", whole / 3600 % 24, whole / 60 % 60, whole % 60);
  if (whole >= 86400) IntervalString = fmt::format("{}.{}", whole / 86400, IntervalString);
  if (const auto rest = (interval % seconds(1)).count()) IntervalString += fmt::format(".{:07}", rest);
}

}  // namespace studio
