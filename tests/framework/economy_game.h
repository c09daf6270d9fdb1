// The economy with a player's database of its own and the items that a test gives it.
#pragma once

#include "framework/online/economy/Currency.h"
#include "framework/online/economy/Economy.h"
#include "framework/online/economy/ItemGroups.h"
#include "framework/online/economy/Progress.h"
#include "framework/sync/ServerTime.h"
#include "tests/framework/database_test.h"
#include "tests/framework/kernel_game.h"

namespace framework {

// What a game would find of the economy that starts after the power has failed now.
inline std::string InFile(const std::filesystem::path& file) {
  std::string rows;
  const char* query =
      "SELECT state_data FROM state WHERE state_id IN ('currencyState', 'inventoryState', 'progressState', "
      "'rewardState') AND state_data != '' ORDER BY state_id";
  engine::Sqlite(file).Query(query, {}, [&](const engine::Sqlite::Row& row) { rows += row.Text(0) + "\n"; });
  return rows;
}

inline void AddEconomyTables(const std::filesystem::path& file) {
  engine::Sqlite seed(file);
  seed.Change(
      "CREATE TABLE level_state (level_state_id TEXT PRIMARY KEY, level_state_data TEXT, level_state_sync INTEGER)");
  for (const char* table :
       {"item_config", "item_group_config", "rank_config", "event_config", "reward_config", "reward_item_config"})
    seed.Change(fmt::format("CREATE TABLE {0} ({0}_id TEXT PRIMARY KEY, {0}_data TEXT)", table));
}
template <class T>
void GiveRecords(IGameDB& database, const std::vector<T>& records) {
  for (const T& record : records) database.SaveConfig(T::GetTableName(), record.GetId(), engine::ToText(record));
}

class EconomyTest : public DatabaseTest {
 protected:
  EconomyTest() {
    AddEconomyTables(folder.seed);
    Start();
  }
  void Start() {
    StartWith<FirstWinInLevelSignal, IAnalyticsService>();
    BindEconomy(*context);
  }
  // Before the first use of the model that reads them.
  template <class T>
  void Give(const std::vector<T>& records) {
    GiveRecords(*database, records);
  }
};

// The same in a game whose clock the test moves.
class TimedEconomyTest : public KernelGame {
 protected:
  TimedEconomyTest() {
    AddEconomyTables(data.seed);
    world.machine.preferences =
        std::make_shared<engine::FilePreferences>(data.root / "preferences.json", engine::DateTime());
    world.machine.wallClock->FollowFrames();
    GameApplication::CreateInstanceSync(world);
    Frames(1);
    Get<ServerTime>().Set("2026-03-01T12:00:00Z");
  }
  template <class T>
  T& Get() {
    return *world.contexts.First()->Get<T>();
  }
  template <class T>
  void Give(const std::vector<T>& records) {  // before the first use of the model that reads them
    GiveRecords(Get<IGameDB>(), records);
  }
  void Pass(engine::Ticks time) { Get<ServerTime>().SkipTimeForDebug += time; }
  int Coins() { return Get<CurrencyStateModel>().GetCurrencyAmount(CurrenciesType::soft); }
};

inline GameElementData Soft(int value) {
  return GameElementData::CreateCurrency(CurrenciesType::soft, value);
}
inline GameElementData Hard(int value) {
  return GameElementData::CreateCurrency(CurrenciesType::hard, value);
}

}  // namespace framework
