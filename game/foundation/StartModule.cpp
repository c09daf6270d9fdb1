#include "game/foundation/StartModule.h"

#include "game/diy/SceneManager.h"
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

void GameStartModule::InitSceneModuleDatas() {
  // The first is the one that the game opens with.
  AddSceneModuleData({PavoSceneID::CoverPage, "CoverPage", MakeModule<PavoSceneModuleBase, GameCoverSceneModule>});
  AddSceneModuleData({PavoSceneID::Map, "Map", MakeModule<PavoSceneModuleBase, MapSceneModule>});
  for (const auto id : {PavoSceneID::DIY_Top, PavoSceneID::DIY_Bottom, PavoSceneID::DIY_Dress, PavoSceneID::DIY_Skirt,
                        PavoSceneID::DIY_Jacket})
    AddSceneModuleData({id, engine::NameOf(id), MakeModule<PavoSceneModuleBase, DIYSceneModule>});
}

}  // namespace game
