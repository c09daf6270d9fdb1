// A player with the game's record, purse, shows and tables, but without a screen. The tables are the shipped ones; what
// a test writes into Table() takes their place.
#pragma once

#include "engine/assets/RecordAsset.h"
#include "engine/sound/Sound.h"
#include "framework/scene/Sounds.h"
#include "game/fashionshow/shows/ShowList.h"
#include "game/fashionshow/shows/Shows.h"
#include "game/foundation/Foundation.h"
#include "game/player/Player.h"
#include "game/tables/RewardTables.h"
#include "game/tables/Tables.h"
#include "studio/Studio.h"
#include "tests/framework/kernel_game.h"

namespace game {

class PlayerGame : public testing::Test {
 protected:
  PlayerGame() {
    engine::AddRecordLoader<framework::SoundMapping>(assets);
    engine::AddTemplateLoader(assets, world);
    world.assets = &assets;
    world.sound = &sound;
    world.machine.paths = folder.paths;
    world.machine.random = random;
    clock->FollowFrames();
    studio::AddStudio(world);
    AddTables(world);
    AddFoundation(world);
    AddPlayer(world);
    AddShows(world);
    Start();
  }
  ~PlayerGame() override { world.contexts.End("game"); }

  // Also for a restart: what was not saved is gone.
  void Start() {
    world.contexts.End("game");
    database.reset();
    database = folder.Open();
    context = &world.contexts.Add("game");
    context->BindBorrowed(kernel);
    context->BindValue(database);
    context->BindValue<engine::Preferences>(preferences);
    context->BindValue(random);
    context->BindValue(clock);
    context->BindShared<framework::QVPreferences, framework::SyncStatesSignal, framework::FirstWinInLevelSignal>();
    framework::BindSound(*context);
    world.contexts.RunBinders(*context);
  }
  template <class T>
  T& Get() {
    return *context->Get<T>();
  }

  framework::DataFolder folder;
  engine::Assets assets{"content"};
  engine::Sound sound{assets, engine::Sound::Output::Frames};
  engine::World world;
  framework::GameApplication& kernel = world.AddObject("kernel").Add<framework::GameApplication>();
  std::shared_ptr<framework::MemoryPreferences> preferences = std::make_shared<framework::MemoryPreferences>();
  std::shared_ptr<engine::Random> random = std::make_shared<engine::Random>(1u);
  std::shared_ptr<engine::WallClock> clock = std::make_shared<engine::WallClock>();
  std::shared_ptr<framework::GameDB> database;
  engine::Context* context = nullptr;
};

}  // namespace game
