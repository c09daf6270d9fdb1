#include "game/player/DailyGift.h"

namespace game {
namespace {

constexpr std::size_t rememberedDays = 60;
constexpr auto epoch = [] { return engine::DateTime::Of(1970, 1, 1); };

int DayOf(engine::DateTime local) {
  return static_cast<int>(std::chrono::floor<std::chrono::days>(local - epoch()).count());
}

}  // namespace

// ---------------------------------------------------------------- the calendar

int DailyGift::CalculateToday() const {
  const int today = DayOf(clock_->Local());
  const int last = DayOf(clock_->ToLocal(epoch() + engine::TicksOf(State().m_claimGiftTime)));
  const bool claimed = today == last || std::ranges::count(State().m_claimedDays, today) > 0;
  return claimed ? 1 : std::max(2, today - last + 1);
}

int DailyGift::GetNeedClaimDay(int passDay) const {
  for (int cell = 0; cell < cells; ++cell)
    if (!GainState(cell)) return passDay == 1 && cell > 0 ? cell - 1 : cell;
  return passDay == 1 ? cells - 1 : 1;
}

// ---------------------------------------------------------------- the cells

void DailyGift::InitDailyGiftGetState() {
  if (State().m_dailyGiftGetState.IsEmpty()) ResetGiftGainState();
}

void DailyGift::ResetGiftGainState() {
  for (int cell = 0; cell < cells; ++cell) GainState(cell) = false;
}

void DailyGift::Refresh() {
  DailyGiftRecord& state = State();
  const bool isClaimed = CalculateToday() == 1, beginsAnew = !isClaimed && state.isNeedAddNextWeek;
  if (isClaimed == IsClaimed() && !beginsAnew) return;
  state.m_todayIsClaimed = isClaimed;
  if (beginsAnew) {
    ResetGiftGainState();
    ++state.dailyGiftWeek;
    state.isNeedAddNextWeek = false;
  }
  record_->SaveState();
}

int DailyGift::CoinsIn(int cell) const {
  return table_->FindOrLast(&GLD_DailyGift::m_day, cell + 1).CoinsIn(State().dailyGiftWeek);
}

bool DailyGift::Claim(glm::vec3 from) {
  Refresh();
  if (IsClaimed()) return false;
  const auto together = record_->SaveTogether();
  DailyGiftRecord& state = State();
  const int cell = Today();
  GainState(cell) = true;
  state.m_claimGiftTime = std::chrono::duration<double>(clock_->Utc() - epoch()).count();
  state.m_claimedDays.push_back(DayOf(clock_->Local()));
  if (state.m_claimedDays.size() > rememberedDays) state.m_claimedDays.erase(state.m_claimedDays.begin());
  state.m_todayIsClaimed = true;
  state.isNeedAddNextWeek = cell == cells - 1;
  if (state.isNeedAddNextWeek) record_->OpenMakeupByGift();
  purse_->AddCoin(CoinsIn(cell), from);  // which saves
  return true;
}

bool DailyGift::TakeTurnToOpen() {
  if (!HasBegun()) return false;
  Refresh();
  DailyGiftRecord& state = State();
  const bool hadTurn = state.m_todayIsAutoOpenDailyGiftPopup && state.m_IsAutoOpenDailyGiftPopupDay == Today();
  if (IsClaimed() || hadTurn) return false;
  state.m_isFirstOpenDailyGift = state.m_todayIsAutoOpenDailyGiftPopup = true;
  state.m_IsAutoOpenDailyGiftPopupDay = Today();
  record_->SaveState();
  return true;
}

}  // namespace game
