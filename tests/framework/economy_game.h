// The economy with a player's database of its own and the items that a test gives it.
#pragma once

#include <gtest/gtest.h>

#include "framework/online/economy/Currency.h"
#include "framework/online/economy/Economy.h"
#include "framework/online/economy/ItemGroups.h"
#include "tests/framework/data_folder.h"

namespace framework {

class EconomyTest : public testing::Test {
 protected:
  EconomyTest() { Start(); }

  void Start() {
    contexts.End("main");
    database.reset();
    database = folder.Open();
    Context& main = contexts.Add("main");
    main.BindValue(database);
    main.BindShared<SyncStatesSignal, SyncConfigsSignal, SyncSharedStateSignal, IAnalyticsService>();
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
    const std::string table(T::GetTableName());
    engine::Sqlite(folder.file)
        .Change(fmt::format("CREATE TABLE IF NOT EXISTS {0} ({0}_id TEXT PRIMARY KEY, {0}_data TEXT)", table));
    for (const T& record : records) database->SaveConfig(table, record.GetId(), engine::ToText(record));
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
