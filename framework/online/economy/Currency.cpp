/*
 * Keeps the player's currency balances, saves each change and signals it. Changes are announced
 * before the balance moves and the new state afterwards; the two commands turn the first kind of
 * signal into analytics events. The list versions go through the single ones inside one joint
 * save.
 */
#include "framework/online/economy/Currency.h"

#include "framework/online/PublisherPlugin.h"

namespace framework {

std::optional<GameElementData> CurrencyStateModel::GetCurrency(CurrenciesType key) const {
  const int index = GetIndex(engine::NameOf(key));
  return index < 0 ? std::nullopt : std::optional(_data.currencies[static_cast<std::size_t>(index)]);
}

int CurrencyStateModel::GetCurrencyAmount(std::string_view key) const {
  const int index = GetIndex(key);
  return index < 0 ? 0 : _data.currencies[static_cast<std::size_t>(index)].value;
}

bool CurrencyStateModel::SufficientCurrency(const GameElementData& amount) const {
  // A currency without an entry is refused and signalled, even for an amount of 0. For a known one
  // the limit is inclusive: with 50 held, 50 passes and 51 does not.
  if (GetIndex(amount) < 0) return (*insufficient_)(_data), false;
  return GetCurrencyAmount(amount.key) >= amount.value;
}

bool CurrencyStateModel::SufficientCurrency(const Amounts& amounts) const {
  return std::ranges::all_of(amounts, [this](const GameElementData& amount) { return SufficientCurrency(amount); });
}

// Listeners of increasing_ still see the old balance, those of updated_ the new one, so the order
// of these steps must stay.
bool CurrencyStateModel::IncreaseCurrency(const GameElementData& amount) {
  (*increasing_)(amount);
  Increase(_data.currencies, amount);
  (*updated_)(_data);
  return Save();
}

bool CurrencyStateModel::IncreaseCurrency(const Amounts& amounts) {
  // Held over the loop because each single increase calls Save itself.
  const auto together = _gameDB->SaveTogether();
  for (const GameElementData& amount : amounts) IncreaseCurrency(amount);
  return Save();
}

bool CurrencyStateModel::DecreaseCurrency(const GameElementData& amount) {
  if (SufficientCurrency(amount)) {
    (*decreasing_)(amount);
    _data.currencies[static_cast<std::size_t>(GetIndex(amount))] -= amount;
    (*updated_)(_data);
  }
  // Returns the outcome of saving, not whether the amount was taken; ask SufficientCurrency for
  // that.
  return Save();
}

bool CurrencyStateModel::DecreaseCurrency(const Amounts& amounts) {
  const auto together = _gameDB->SaveTogether();
  for (const GameElementData& amount : amounts) DecreaseCurrency(amount);
  return Save();
}

void CurrencyIncreasingCommand::Execute(const GameElementData& amount) {
  // Names its target itself, so the service's default Targets does not apply.
  analytics_->LogEvent(QVPAnalytics::DeltaDNA, "currencyIncreasing", engine::ToJson(amount), false);
}

void CurrencyDecreasingCommand::Execute(const GameElementData& amount) {
  analytics_->LogEvent(QVPAnalytics::DeltaDNA, "currencyDecreasing", engine::ToJson(amount), false);
}

void BindCurrency(Context& main) {
  // Shared, so that the model dispatches the very signals to which the commands below are bound.
  main.BindShared<CurrencyIncreasingSignal, CurrencyDecreasingSignal, UpdateCurrencySignal, InsufficientCurrencySignal,
                  CurrencyStateModel>();
  engine::BindCommands<CurrencyIncreasingSignal, CurrencyIncreasingCommand>(main);
  engine::BindCommands<CurrencyDecreasingSignal, CurrencyDecreasingCommand>(main);
}

}  // namespace framework
