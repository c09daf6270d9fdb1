#include "game/StartModule.h"

#include "engine/frame/World.h"
#include "game/fashionshow/shows/ShowList.h"
#include "game/foundation/AudioData.h"
#include "game/foundation/CoverScene.h"
#include "game/foundation/MapScene.h"

namespace game {

using studio::MakeModule;
using studio::PavoSceneID;
using studio::PavoSceneModuleBase;

void GameStartModule::InitDatas() {
  PavoStartModule::InitDatas();
  BindType<studio::IPavoAudioData, GameAudioData>().As<GameAudioData>();
}

void GameStartModule::CleanDatas() {
  Unbind<studio::IPavoAudioData, GameAudioData>();
  PavoStartModule::CleanDatas();
}

void GameStartModule::StartGame() {
  PavoStartModule::StartGame();
  engine::Context& game = *GetWorld().contexts.Find("game");
  game.Get<GameRecordStateModel>()->InitDailyGiftGetState();
  game.Get<FashionShowDataManager>();  // which offers a new player her first show
}

void GameStartModule::InitSceneModuleDatas() {
  // The first is the one that the game opens with.
  AddSceneModuleData({PavoSceneID::CoverPage, "CoverPage", MakeModule<PavoSceneModuleBase, GameCoverSceneModule>});
  AddSceneModuleData({PavoSceneID::Map, "Map", MakeModule<PavoSceneModuleBase, MapSceneModule>});
}

}  // namespace game
