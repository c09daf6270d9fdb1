#include "framework/online/economy/Energy.h"

#include "framework/data/Parse.h"

namespace framework {

namespace {

constexpr int usualRechargeTime = 300;  // seconds

std::int64_t SecondsOf(engine::Ticks time) {
  return std::chrono::duration_cast<std::chrono::seconds>(time).count();
}

}  // namespace

int EnergySystemService::MaxCooldownTimer() const {
  const std::string text =
      generalParameterConfigModel_->GetString("EnergySystemRechargeTime", std::to_string(usualRechargeTime));
  const int seconds = ParseNumber<int>(text).value_or(0);
  if (seconds > 0) return seconds;
  LogError("EnergySystemRechargeTime is no time: \"{}\"", text);
  return usualRechargeTime;
}

int EnergySystemService::EnergyAmount() {
  if (const auto energy = currencyStateModel_->GetCurrency(CurrenciesType::energy)) return energy->value;
  if (MaxEnergy() == 0) return 0;  // no server has said yet how much there can be
  currencyStateModel_->IncreaseCurrency(CurrenciesType::energy, MaxEnergy());
  (*charged_)();
  return MaxEnergy();
}

void EnergySystemService::ConsumeEnergy(int energyToConsume) {
  if (EnergyAmount() < energyToConsume) return;
  currencyStateModel_->DecreaseCurrency(CurrenciesType::energy, energyToConsume);
  Log("Consuming energy by {}", energyToConsume);
  consumed_->Dispatch();
}

void EnergySystemService::ChargeEnergy(int energyToCharge, bool allowOvercharge) {
  if (IsEnergyFull()) return Log("Energy full - skipping charge");
  if (!allowOvercharge) energyToCharge = std::min(energyToCharge, MaxEnergy() - EnergyAmount());
  energyToCharge = std::max(0, energyToCharge);
  const auto together = gameDB_->SaveTogether();
  energyStateModel_->SetLastChargeTime(serverTime_->GetAsServerString());
  if (FirstTimeRun()) return Log("First time run - skipping charge");
  Log("Charging energy by {}", energyToCharge);
  currencyStateModel_->IncreaseCurrency(CurrenciesType::energy, energyToCharge);
  charged_->Dispatch();
}

bool EnergySystemService::FirstTimeRun() {
  if (preferences_->GetValue("firstTimer", 0) != 0) return false;
  preferences_->SetValue("firstTimer", 1);
  return true;
}

// ---------------------------------------------------------------- time

engine::Ticks EnergySystemService::CalcTimeSinceLastCharge() const {
  return serverTime_->GetLocalTime() - serverTime_->ToLocal(energyStateModel_->LastChargeTime());
}

std::string EnergySystemService::TimeLeftUntilNextCharge(const Stringfier& stringfier) {
  AdjustForShiftInServerTime();
  engine::Ticks passed = CalcTimeSinceLastCharge();
  if (passed < engine::Ticks(0)) {
    Log("TimeLeftUntilNextCharge - possible time manipulation, time since last charge : {}", SecondsOf(passed));
    energyStateModel_->SetLastChargeTime(serverTime_->GetAsServerString());
  } else if (passed > std::chrono::seconds(MaxCooldownTimer()) && !IsEnergyFull()) {
    const auto most = static_cast<std::int64_t>(MaxEnergy());
    ChargeEnergy(static_cast<int>(std::min(most, SecondsOf(passed) / MaxCooldownTimer())), false);
    passed = CalcTimeSinceLastCharge();
  }
  std::int64_t left = MaxCooldownTimer() - SecondsOf(passed);
  if (left < 0) {
    LogError("TimeLeftUntilNextCharge ERROR : {}", SecondsOf(passed));
    left = usualRechargeTime;
  }
  return (stringfier ? stringfier : DefaultTimeUntilNextChargeStringfier)(static_cast<int>(left));
}

void EnergySystemService::AdjustForShiftInServerTime() {
  constexpr auto year = std::chrono::hours(24 * 365);
  if (CalcTimeSinceLastCharge() <= year) return;
  Log("AdjustForShiftInServerTime - shift in time since last charge");
  const engine::DateTime lastCharge = serverTime_->ToLocal(energyStateModel_->LastChargeTime());
  const engine::DateTime persisted = serverTime_->GetPersistedServerTime();
  const engine::Ticks gap = persisted - lastCharge;
  if (gap <= engine::Ticks(0)) return;
  Log("Restting last charge time due to shift in server time");
  const std::string adjusted = serverTime_->ToServerString(serverTime_->GetLocalTime() - gap);
  energyStateModel_->SetLastChargeTime(adjusted);
  Log("Adjusted for shift in server time - lastCharge:{}, serverTimeWhenLastWentToBackground:{} difference:{} setting "
      "last charge time to: {}",
      engine::ToIso(lastCharge), engine::ToIso(persisted), SecondsOf(gap), adjusted);
}

// ---------------------------------------------------------------- on the screen

void EnergyCounterView::AddListeners() {
  charges_ = energyChargeCompleteSignal->Connect(this, &EnergyCounterView::GetEnergyAndHandleUI);
  uses_ = energyConsumedCompleteSignal->Connect(this, &EnergyCounterView::GetEnergyAndHandleUI);
}

void EnergyCounterView::GetEnergyAndHandleUI() {
  const int amount = energySystemService->EnergyAmount();
  const bool isFull = energySystemService->IsEnergyFull(), isEmpty = amount == 0 && !isFull;
  if (energyCounter) energyCounter->text = std::to_string(amount);
  if (timerCounter && isFull) timerCounter->text = "Full";
  const auto show = [](const std::vector<Ref<SceneObject>>& list, bool isShown) {
    for (const Ref<SceneObject>& object : list)
      if (object) object->SetActive(isShown);
  };
  show(partialEnergyList, !isFull && !isEmpty);
  show(fullEnergyList, isFull);
  show(emptyEnergyList, isEmpty);
}

Routine EnergyCounterView::KeepCounting() {
  co_await engine::Until{[this] { return IsInjected(); }};
  Log("The counter begins anew");
  GetEnergyAndHandleUI();
  for (;; co_await engine::Seconds{1}) {
    const std::string left =
        energySystemService->IsEnergyFull() ? "Full" : energySystemService->TimeLeftUntilNextCharge();
    if (timerCounter) timerCounter->text = left;
  }
}

void BindEnergy(Context& main) {
  main.BindShared<EnergyChargeCompleteSignal, EnergyConsumedCompleteSignal, EnergyStateModel, EnergySystemService>();
}

}  // namespace framework
