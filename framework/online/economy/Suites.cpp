/*
 * Registers two suites that call the injected energy and store services. Their tests are added in
 * PostConstruct, and each reports through its done callback.
 */
#include "framework/online/economy/Suites.h"

#include "framework/online/economy/Energy.h"
#include "framework/online/economy/Store.h"
#include "framework/util/TestSuites.h"

namespace framework {
namespace {

class EnergyTestSuite : public TestSuite {
 public:
  void PostConstruct() {
    AddTest("Consume Energy", [this](const TestDone& done) {
      // Acts on the service itself, so a run spends energy; Success means that the call returned.
      energy_->ConsumeEnergy(1);
      done({TestCaseResultCode::Success, "Success!"});
    });
    AddTest("Charge Energy", [this](const TestDone& done) {
      energy_->ChargeEnergy(1, false);
      done({TestCaseResultCode::Success, "Success!"});
    });
  }

 private:
  Inject<EnergySystemService> energy_;
};

class StoreTestSuite : public TestSuite {
 public:
  void PostConstruct() {
    const auto test = [this](const TestDone& done) {
      const bool isAny = store_->AnyItemAvailableToBuy(CurrencyType::AutoDetect);
      // The right answer depends on the player's goods and balance, so the test reports what it
      // found and leaves the verdict to the reader.
      done({TestCaseResultCode::Inconclusive, isAny ? "True" : "False"});
    };
    AddTest("Any Item Available To Buy", test, {}, "Returns True/False");
  }

 private:
  Inject<IStoreManager> store_;
};

}  // namespace

void AddEconomySuites(Context& main) {
  main.Get<TestSuites>()->Add<EnergyTestSuite>("Energy");
  main.Get<TestSuites>()->Add<StoreTestSuite>("Store");
}

}  // namespace framework
