// Energy that comes back by itself, one after another, up to a full store. The amount is a currency; kept here is only
// when the last one came. Nothing runs in the background: whoever asks how long the next one takes gets those that were
// due.
#pragma once

#include "engine/ui/Text.h"
#include "framework/data/ConfigModels.h"
#include "framework/kernel/Settings.h"
#include "framework/kernel/Views.h"
#include "framework/online/economy/Currency.h"
#include "framework/sync/ServerTime.h"

namespace framework {

struct EnergyStateData {
  static constexpr std::string_view GetStateName() { return "energyState"; }
  std::string lastChargeTime;  // as servers write it
  FIELDS(EnergyStateData, lastChargeTime)
};

class EnergyStateModel : public StateModel<EnergyStateData> {
 public:
  const std::string& LastChargeTime() const { return _data.lastChargeTime; }
  bool SetLastChargeTime(std::string time) { return Store(_data.lastChargeTime, std::move(time)); }
};

struct EnergyChargeCompleteSignal : engine::Signal<> {};
struct EnergyConsumedCompleteSignal : engine::Signal<> {};

class EnergySystemService : public Tagged {
 public:
  using Stringfier = std::function<std::string(int seconds)>;

  void PostConstruct() { AdjustForShiftInServerTime(); }

  int EnergyAmount();  // who never had any begins with a full store, once it has a size
  bool IsEnergyEmpty() { return EnergyAmount() == 0; }
  bool IsEnergyFull() { return EnergyAmount() == MaxEnergy(); }
  bool IsEnergyPartial() { return !IsEnergyEmpty() && !IsEnergyFull(); }
  int MaxEnergy() const { return generalParameterConfigModel_->GetInt("EnergySystemMaxCharge", 0); }
  int MaxCooldownTimer() const;  // seconds until one more

  void ConsumeEnergy(int energyToConsume);  // all of it, or nothing when there is less
  void ChargeEnergy(int energyToCharge, bool allowOvercharge);
  std::string TimeLeftUntilNextCharge(const Stringfier& stringfier = {});  // and charges what was due

  engine::Ticks CalcTimeSinceLastCharge() const;
  bool FirstTimeRun();  // true once
  // A server whose clock is years off must not fill the store, or keep it empty.
  void AdjustForShiftInServerTime();

  Stringfier DefaultTimeUntilNextChargeStringfier = [](int seconds) {
    return CountdownText(std::chrono::seconds(seconds));
  };

 private:
  Inject<IGameDB> gameDB_;
  Inject<CurrencyStateModel> currencyStateModel_;
  Inject<EnergyStateModel> energyStateModel_;
  Inject<EnergyChargeCompleteSignal> charged_;
  Inject<EnergyConsumedCompleteSignal> consumed_;
  Inject<GeneralParameterConfigModel> generalParameterConfigModel_;
  Inject<ServerTime> serverTime_;
  Inject<QVPreferences> preferences_;
};

// Shows how much there is, and when the next one comes.
class EnergyCounterView : public MainView {
 public:
  std::vector<Ref<SceneObject>> partialEnergyList, fullEnergyList, emptyEnergyList;  // shown in that case alone
  Ref<engine::Text> energyCounter, timerCounter;
  FIELDS(EnergyCounterView, partialEnergyList, fullEnergyList, emptyEnergyList, energyCounter, timerCounter)

 protected:
  void AddListeners() override;
  void OnEnable() override { StartRoutine(KeepCounting()); }

 private:
  void GetEnergyAndHandleUI();
  Routine KeepCounting();

  Inject<EnergySystemService> energySystemService;
  Inject<EnergyChargeCompleteSignal> energyChargeCompleteSignal;
  Inject<EnergyConsumedCompleteSignal> energyConsumedCompleteSignal;
  Connection charges_, uses_;
};

void BindEnergy(Context& main);

}  // namespace framework
