#include "game/player/DailyGift.h"

namespace game {

void DailyGift::Refresh() {
  const auto together = record_->SaveTogether();
  const bool isClaimed = record_->CalculateToday() == 1;
  if (isClaimed != IsClaimed()) record_->SetTodayIsClaimed(isClaimed);
  if (isClaimed || !record_->IsNeedAddNextWeek()) return;
  record_->ResetGiftGainState();
  record_->SetDailyGiftWeek(record_->DailyGiftWeek() + 1);
  record_->SetIsNeedAddNextWeek(false);
}

int DailyGift::CoinsIn(int cell) const {
  return table_->FindOrLast(&GLD_DailyGift::m_day, cell + 1).CoinsIn(record_->DailyGiftWeek());
}

bool DailyGift::Claim(glm::vec3 from) {
  Refresh();
  if (IsClaimed()) return false;
  const auto together = record_->SaveTogether();
  const int cell = Today();
  record_->SetDailyGiftGetState(cell);
  record_->SetClaimGiftTime();
  record_->SetTodayIsClaimed(true);
  record_->SetIsNeedAddNextWeek(cell == cells - 1);
  purse_->AddCoin(CoinsIn(cell), from);
  return true;
}

bool DailyGift::TakeTurnToOpen() {
  if (!HasBegun()) return false;
  Refresh();
  const bool hadTurn = record_->TodayIsAutoOpenDailyGiftPopup() && record_->IsAutoOpenDailyGiftPopupDay() == Today();
  if (IsClaimed() || hadTurn) return false;
  const auto together = record_->SaveTogether();
  record_->SetIsFirstOpenDailyGift(true);
  record_->SetTodayIsAutoOpenDailyGiftPopup(true);
  record_->SetIsAutoOpenDailyGiftPopupDay(Today());
  return true;
}

}  // namespace game
