/*
 * Keeps named countdowns and stopwatches in two maps and turns them into text. A timer is an end
 * time plus a routine that waits for it; the texts are worked out from the end time at each call,
 * while the routine sees to looping, the completion signal and the clean-up. Timers run on the
 * local server time, stopwatches on the world's real time. The gift and event timers are ordinary
 * ones whose length comes from reward or event data.
 */
#include "framework/online/economy/Ticker.h"

#include "engine/assets/Assets.h"
#include "framework/kernel/GameApplication.h"

namespace framework {

namespace {

constexpr const char* gifts = "gifts";

float SecondsOf(engine::Ticks time) {
  return std::chrono::duration<float>(time).count();
}

template <class Running>
bool IsAmong(const Running& running, std::string_view id) {
  // The id "any" is reserved: a timer of that name could not be asked for by itself.
  return id == "any" ? !running.empty() : running.contains(id);
}

// What stands for a timer that does not run.
std::string Idle(std::string_view id, const char* otherwise) {
  if (id == TickerService::RewardTimerID) return " ";
  return id == TickerService::EnergyTimerID ? "Full" : otherwise;
}

}  // namespace

// ---------------------------------------------------------------- timers

void TickerService::StartTimer(float from, const std::string& id, bool looping) {
  // The old routine must go first: it finds its entry by id, and would signal for the new timer
  // and later erase it.
  StopTimer(id);
  runningTickers_[id].end = serverTime_->GetLocalTime() + engine::TicksOf(from);
  runningTickers_[id].routine = kernel_->StartRoutine(UpdateTimerCoro(from, id, looping));
}

// The id is taken by value, since the routine outlives the caller's string.
Routine TickerService::UpdateTimerCoro(float from, std::string id, bool looping) {
  for (;;) {
    co_await engine::NextFrame{};  // whoever hears of the end may start it anew, and finds it in its place
    co_await engine::Until{[this, &id] { return TimeLeft(runningTickers_.at(id)) <= 0; }};
    // Counted from now, not from the old end: with 60 seconds, an end noticed at 60.02 sets the
    // next to 120.02. Done before the signal, so listeners already see the new countdown.
    if (looping) runningTickers_.at(id).end = serverTime_->GetLocalTime() + engine::TicksOf(from);
    engine::World::Guard([&] { onTimerLoopCompleteSignal_->Dispatch(id); });
    if (!looping || !runningTickers_.contains(id)) break;  // it may have been stopped there
  }
  co_await engine::Seconds{1};  // who looks once a second sees its end, too
  runningTickers_.erase(id);
}

void TickerService::StopTimer(std::string_view id) {
  const auto timer = runningTickers_.find(id);
  if (timer == runningTickers_.end()) return;
  timer->second.routine.Stop();
  runningTickers_.erase(timer);
}

// Starts over from the first entry, as StopTimer erases the one it is given. The key is copied so
// that the id does not point into the erased entry.
void TickerService::StopAllTimers() {
  while (!runningTickers_.empty()) StopTimer(std::string(runningTickers_.begin()->first));
}

float TickerService::TimeLeft(const TickerObject& timer) const {
  return SecondsOf(timer.end - serverTime_->GetLocalTime());
}

std::string TickerService::TimerCounter(std::string_view id) const {
  const auto timer = runningTickers_.find(id);
  return timer == runningTickers_.end() ? Idle(id, "00:00")
                                        : CountdownText(timer->second.end - serverTime_->GetLocalTime());
}

std::string TickerService::TimerCounterInSeconds(std::string_view id) const {
  const auto timer = runningTickers_.find(id);
  if (timer == runningTickers_.end()) return Idle(id, "0");
  // The entry stays for a second after its end, when the time left is negative; the clamp shows
  // that as 0. Fractions are cut: 59.9 gives 59.
  return std::to_string(static_cast<int>(std::max(0.0f, TimeLeft(timer->second))));
}

std::string TickerService::TimeInDays(std::string_view id) const {
  const auto timer = runningTickers_.find(id);
  // 90000 seconds make 1.04 days, cut to 1; 86399 make 0 and fall through to the counter, as does
  // an unknown id.
  const int days = timer == runningTickers_.end() ? 0 : static_cast<int>(TimeLeft(timer->second) / (24 * 60 * 60));
  return days > 0 ? fmt::format("{}D left", days) : TimerCounter(id);
}

bool TickerService::IsTimerRunning(std::string_view id) const {
  return IsAmong(runningTickers_, id);
}

// ---------------------------------------------------------------- stopwatches

void TickerService::StartStopwatch(const std::string& id) {
  runningStopwatches_[id] = kernel_->GetWorld().clock.RealTime();
}

void TickerService::StopStopwatch(std::string_view id) {
  if (const auto watch = runningStopwatches_.find(id); watch != runningStopwatches_.end())
    runningStopwatches_.erase(watch);
}

std::string TickerService::StopwatchCounter(std::string_view id) const {
  const auto watch = runningStopwatches_.find(id);
  if (watch == runningStopwatches_.end()) return "-";
  return fmt::format("{:.1f}", kernel_->GetWorld().clock.RealTime() - watch->second);
}

bool TickerService::IsStopwatchRunning(std::string_view id) const {
  return IsAmong(runningStopwatches_, id);
}

// ---------------------------------------------------------------- the next gift

float TickerService::GetRewardDelayInSeconds() const {
  const auto next = rewardStateModel_->NextReward(gifts);
  const auto config = rewardConfigModel_->GetById(gifts);
  if (!next || !config) return 0;
  // A delay of type None counts as one second; 0 is the answer when there is no next gift or no
  // configuration.
  return config->delayType == DelayType::None ? 1 : SecondsOf(config->DelayBefore(*next));
}

float TickerService::RewardTimerCooldown() const {
  const engine::DateTime last = serverTime_->ToLocal(rewardStateModel_->GetLastRewardedDate(gifts));
  // With a delay of 3600 and 600 passed, 3000 remain.
  const float delay = GetRewardDelayInSeconds(), passed = SecondsOf(serverTime_->GetLocalTime() - last);
  return passed >= 0 && passed < delay ? delay - passed : 0;  // a gift from the future holds up nobody
}

void TickerService::StartRewardTimer() {
  Assets* assets = kernel_->GetWorld().assets;
  const auto settings = assets ? assets->Find<FenroSettingsData>("FenroSettingsData") : nullptr;
  // Missing settings count as enabled.
  if (settings && !settings->IsRewardSystemEnabled) return;
  if (const float left = RewardTimerCooldown(); left > 0) StartTimer(left, std::string(RewardTimerID), false);
}

// ---------------------------------------------------------------- events

float TickerService::EventTimerCooldown(const std::string& eventID) const {
  return std::max(0.0f, SecondsOf(eventSystemService_->TimeUntilEventEnds(eventID)));
}

void TickerService::StartEventTimer(const std::string& eventID) {
  // The event id doubles as the timer id, so the counters take it as it is. An ended event gives 0
  // and starts nothing.
  if (const float left = EventTimerCooldown(eventID); left > 0) StartTimer(left, eventID, false);
}

void BindTicker(Context& main) {
  main.BindShared<TimerLoopCompleteSignal, TickerService>();
}

}  // namespace framework
