// Which sound is behind which id, and which music belongs to which scene.
#pragma once

#include "engine/device/Random.h"
#include "framework/kernel/Settings.h"
#include "studio/core/Audio.h"
#include "studio/core/GlobalData.h"

namespace game {

using studio::PavoAudioID;
using studio::PavoSceneID;

class GameAudioData : public studio::PavoAudioBaseData {
 public:
  // Of several tracks one by chance; the runway never plays the one it played last, not even in the run before.
  PavoAudioID GetSceneBgMusicID(PavoSceneID sceneId);

 protected:
  void InitAudioDatas() override;

 private:
  engine::Inject<framework::QVPreferences> preferences_;
  engine::Inject<engine::Random> random_;
};

}  // namespace game
