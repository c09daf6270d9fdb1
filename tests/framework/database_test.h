// A test with a player's database of its own and what a game binds beside it.
#pragma once

#include <gtest/gtest.h>

#include "framework/data/StateModels.h"
#include "tests/framework/data_folder.h"

namespace framework {

class DatabaseTest : public testing::Test {
 protected:
  // Once more, it is the next start of the game.
  template <class... Services>
  void StartWith() {
    contexts.End("main");
    database.reset();
    database = folder.Open();
    context = &contexts.Add("main");
    context->BindValue(database);
    context->BindShared<SyncStatesSignal, SyncConfigsSignal, SyncSharedStateSignal, Services...>();
  }
  template <class T>
  T& Get() {
    return *context->Get<T>();
  }

  DataFolder folder;
  std::shared_ptr<GameDB> database;
  engine::Contexts contexts;
  Context* context = nullptr;
};

}  // namespace framework
