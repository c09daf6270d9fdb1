// The economy with a player's database of its own and the items that a test gives it.
#pragma once

#include <gtest/gtest.h>

#include "framework/online/economy/Currency.h"
#include "framework/online/economy/Economy.h"
#include "framework/online/economy/ItemGroups.h"
#include "framework/online/economy/Progress.h"
#include "tests/framework/data_folder.h"

namespace framework {

class EconomyTest : public testing::Test {
 protected:
  EconomyTest() {
    engine::Sqlite seed(folder.seed);
    seed.Change(
        "CREATE TABLE level_state (level_state_id TEXT PRIMARY KEY, level_state_data TEXT, level_state_sync INTEGER)");
    for (const char* table : {"item_config", "item_group_config", "rank_config", "reward_config", "reward_item_config"})
      seed.Change(fmt::format("CREATE TABLE {0} ({0}_id TEXT PRIMARY KEY, {0}_data TEXT)", table));
    Start();
  }

  void Start() {
    contexts.End("main");
    database.reset();
    database = folder.Open();
    Context& main = contexts.Add("main");
    main.BindValue(database);
    main.BindShared<SyncStatesSignal, SyncConfigsSignal, SyncSharedStateSignal, FirstWinInLevelSignal,
                    IAnalyticsService>();
    BindEconomy(main);
    context = &main;
  }
  template <class T>
  T& Get() {
    return *context->Get<T>();
  }
  // Before the first use of the model that reads them.
  template <class T>
  void Give(const std::vector<T>& records) {
    for (const T& record : records) database->SaveConfig(T::GetTableName(), record.GetId(), engine::ToText(record));
  }

  DataFolder folder;
  std::shared_ptr<GameDB> database;
  engine::Contexts contexts;
  Context* context = nullptr;
};

inline GameElementData Soft(int value) {
  return GameElementData::CreateCurrency(CurrenciesType::soft, value);
}
inline GameElementData Hard(int value) {
  return GameElementData::CreateCurrency(CurrenciesType::hard, value);
}

}  // namespace framework
