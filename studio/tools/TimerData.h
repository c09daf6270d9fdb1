// A timer within a record: it runs towards a moment of the local clock, also while the game is closed.
#pragma once

#include "engine/data/Record.h"
#include "engine/device/Clock.h"

namespace studio {

struct PavoTimerData {
  bool IsTiming = false;
  engine::DateTime TargetTime;
  std::string IntervalString = "00:00:00";  // [days.]hours:minutes:seconds[.fraction]
  int FinishCount = 0;
  std::string NotificationText;
  FIELDS(PavoTimerData, IsTiming, TargetTime, IntervalString, FinishCount, NotificationText)

  engine::Ticks IntervalTime() const;
  void SetIntervalTime(engine::Ticks interval);

  bool IsTargetReached(engine::DateTime now) const { return !IsTiming || now >= TargetTime; }
  void StartTimer(engine::DateTime now) {
    IsTiming = true;
    TargetTime = now + IntervalTime();
  }
  void FinishTimer(engine::DateTime now) {
    IsTiming = false;
    TargetTime = now;
    ++FinishCount;
  }
  enum class Target { Stays, Follows };
  void ChangeInterval(engine::Ticks interval, Target target) {
    if (target == Target::Follows && IsTiming) TargetTime = TargetTime - IntervalTime() + interval;
    SetIntervalTime(interval);
  }
};

}  // namespace studio
