// Timers and stopwatches by name, for whoever shows how long something still takes. They follow the game's clock, also
// over a pause, and live as long as the game runs; the one for the next gift begins anew with it.
//
//   ticker->StartTimer(60, "oven", false);
//   text->text = ticker->TimerCounter("oven");  // 1:00
#pragma once

#include "framework/online/economy/Rewards.h"
#include "framework/online/live/EventSystem.h"

namespace framework {

struct TimerLoopCompleteSignal : engine::Signal<const std::string& /*id*/> {};

class TickerService : public Tagged {
 public:
  static constexpr std::string_view RewardTimerID = "rewardTimer", EnergyTimerID = "energyTimer";

  void PostConstruct() { StartRewardTimer(); }

  // One that runs already begins anew.
  void StartTimer(float from, const std::string& id, bool looping);
  void StopTimer(std::string_view id);
  void StopAllTimers();
  std::string TimerCounter(std::string_view id) const;  // 1:05
  std::string TimerCounterInSeconds(std::string_view id) const;
  std::string TimeInDays(std::string_view id) const;  // of a day and more only the days
  bool IsTimerRunning(std::string_view id) const;     // "any": whether there is one at all

  void StartStopwatch(const std::string& id);
  void StopStopwatch(std::string_view id);
  std::string StopwatchCounter(std::string_view id) const;  // 2.5
  bool IsStopwatchRunning(std::string_view id) const;

  // Until the next of the rewards "gifts".
  void StartRewardTimer();
  float RewardTimerCooldown() const;  // seconds
  bool RewardTimerExpired() const { return RewardTimerCooldown() <= 0; }
  float GetRewardDelayInSeconds() const;

  // Until an event ends, under its name.
  void StartEventTimer(const std::string& eventID);
  float EventTimerCooldown(const std::string& eventID) const;  // seconds

 private:
  struct TickerObject {
    engine::DateTime end;
    engine::Running routine;
  };

  Routine UpdateTimerCoro(float from, std::string id, bool looping);
  float TimeLeft(const TickerObject& timer) const;

  Inject<GameApplication> kernel_;
  Inject<ServerTime> serverTime_;
  Inject<TimerLoopCompleteSignal> onTimerLoopCompleteSignal_;
  Inject<RewardConfigModel> rewardConfigModel_;
  Inject<RewardStateModel> rewardStateModel_;
  Inject<EventSystemService> eventSystemService_;
  std::map<std::string, TickerObject, std::less<>> runningTickers_;
  std::map<std::string, double, std::less<>> runningStopwatches_;  // when they were started
};

void BindTicker(Context& main);

}  // namespace framework
