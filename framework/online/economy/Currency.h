// The player's balances of the publisher's currencies: energy, gems (hard) and coins (soft). The game's own coins are
// another purse, see game/player/Purse.h.
//
//   Inject<CurrencyStateModel> currencies;
//   if (currencies->SufficientCurrency(price)) currencies->DecreaseCurrency(price);
#pragma once

#include "framework/data/Elements.h"
#include "framework/data/Models.h"
#include "framework/online/Publishing.h"

namespace framework {

enum class CurrenciesType { energy, hard, soft };
ENUM_NAMES(CurrenciesType, energy, hard, soft)

struct CurrencyStateData {
  static constexpr std::string_view GetStateName() { return "currencyState"; }
  std::vector<GameElementData> currencies;  // in the order in which the player first had them
  FIELDS(CurrencyStateData, currencies)
};

// What is about to change, and the balances after it did.
struct CurrencyIncreasingSignal : engine::Signal<const GameElementData&> {};
struct CurrencyDecreasingSignal : engine::Signal<const GameElementData&> {};
struct UpdateCurrencySignal : engine::Signal<const CurrencyStateData&> {};
// Somebody asked for a currency that the player never had.
struct InsufficientCurrencySignal : engine::Signal<const CurrencyStateData&> {};

class CurrencyStateModel : public StateModel<CurrencyStateData> {
 public:
  using Amounts = std::vector<GameElementData>;

  int GetIndex(std::string_view key) const { return framework::GetIndex(_data.currencies, key); }
  int GetIndex(const GameElementData& currency) const { return GetIndex(currency.key); }
  std::optional<GameElementData> GetCurrency(CurrenciesType key) const;
  int GetCurrencyAmount(std::string_view key) const;  // 0 of what the player never had
  int GetCurrencyAmount(CurrenciesType key) const { return GetCurrencyAmount(engine::NameOf(key)); }

  bool SufficientCurrency(const GameElementData& amount) const;
  bool SufficientCurrency(const Amounts& amounts) const;  // each by itself
  bool SufficientCurrency(CurrenciesType key, int value) const {
    return SufficientCurrency(GameElementData::CreateCurrency(key, value));
  }
  bool VerifyRestriction(const GameElementData& restriction) const {
    return GetCurrencyAmount(restriction.key) >= restriction.value;
  }

  // All changes are saved at once and answer whether that went well.
  bool IncreaseCurrency(const GameElementData& amount);
  bool IncreaseCurrency(const Amounts& amounts);
  bool IncreaseCurrency(CurrenciesType key, int value) {
    return IncreaseCurrency(GameElementData::CreateCurrency(key, value));
  }
  // What is more than the balance is not taken at all. Several amounts are taken one by one: who wants all or nothing
  // asks first.
  bool DecreaseCurrency(const GameElementData& amount);
  bool DecreaseCurrency(const Amounts& amounts);
  bool DecreaseCurrency(CurrenciesType key, int value) {
    return DecreaseCurrency(GameElementData::CreateCurrency(key, value));
  }

 private:
  Inject<CurrencyIncreasingSignal> increasing_;
  Inject<CurrencyDecreasingSignal> decreasing_;
  Inject<UpdateCurrencySignal> updated_;
  Inject<InsufficientCurrencySignal> insufficient_;
};

// Both tell the publisher what is earned and what is spent.
class CurrencyIncreasingCommand : public engine::Command<const GameElementData&> {
 public:
  void Execute(const GameElementData& amount) override;

 private:
  Inject<IAnalyticsService> analytics_;
};
class CurrencyDecreasingCommand : public engine::Command<const GameElementData&> {
 public:
  void Execute(const GameElementData& amount) override;

 private:
  Inject<IAnalyticsService> analytics_;
};

void BindCurrency(Context& main);

}  // namespace framework
