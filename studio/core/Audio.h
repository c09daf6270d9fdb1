// The one place through which the game plays sound: music, sounds, and sounds that come from an object. Sounds go by
// their name or by an id, for which the game's table has one or several names.
//
//   audio->PlayBgMusic(PavoAudioID::fashion_vestra_map_music);
//   audio->PlaySound(PavoAudioID::Collect, false);
#pragma once

#include <map>

#include "framework/kernel/Views.h"
#include "framework/scene/Sounds.h"
#include "studio/Fwd.h"

namespace studio {

using framework::SoundLayer;

enum class PavoAudioID {
  None,
  Button_Click_01 = 1001,
  Button_Click_02,
  Button_Click_03,
  Button_Click_04,
  Button_Click_05,
  Button_Click_06,
  Button_Click_07,
  Place_Item,
  Buy_item,
  Camera_Flash,
  Popup_Open,
  Popup_Close,
  Xp_Counter_loop,
  Score_Counter_loop,
  Start_Production,
  Collect,
  Designer_Show,
  Claim_Daily_Reward,
  Coin_Add,
  Level_Up,
  Win_Fashion_Show,
  fashion_vestra_dressup_music = 3001,
  fashion_vestra_map_music,
  fashion_vestra_fashionShow_music1,
  fashion_vestra_fashionShow_music2,
  fashion_vestra_fashionShow_music3,
  fashion_vestra_fashionShow_music4,
  fashion_vestra_fashionShow_music5,
  fashion_vestra_fashionShow_Intro,
};
ENUM_NAMES(PavoAudioID, None, Button_Click_01, Button_Click_02, Button_Click_03, Button_Click_04, Button_Click_05,
           Button_Click_06, Button_Click_07, Place_Item, Buy_item, Camera_Flash, Popup_Open, Popup_Close,
           Xp_Counter_loop, Score_Counter_loop, Start_Production, Collect, Designer_Show, Claim_Daily_Reward, Coin_Add,
           Level_Up, Win_Fashion_Show, fashion_vestra_dressup_music, fashion_vestra_map_music,
           fashion_vestra_fashionShow_music1, fashion_vestra_fashionShow_music2, fashion_vestra_fashionShow_music3,
           fashion_vestra_fashionShow_music4, fashion_vestra_fashionShow_music5, fashion_vestra_fashionShow_Intro)

class IPavoAudioData {
 public:
  virtual ~IPavoAudioData() = default;
  virtual std::string GetAudioName(PavoAudioID audioId) const { return {}; }  // one of its names, by chance
};

// The game's table adds its rows in InitAudioDatas.
class PavoAudioBaseData : public IPavoAudioData {
 public:
  void PostConstruct() { InitAudioDatas(); }
  std::string GetAudioName(PavoAudioID audioId) const override;

 protected:
  virtual void InitAudioDatas() = 0;
  void AddAudioData(PavoAudioID audioId, std::vector<std::string> names) {
    m_AudioDataDic.emplace(audioId, std::move(names));
  }

 private:
  Inject<engine::Random> random_;
  std::map<PavoAudioID, std::vector<std::string>> m_AudioDataDic;
};

class PavoAudio {
 public:
  // All sound, for this run, and each layer by itself, for good. A layer sounds when both are on.
  bool IsOn() const { return m_IsOn; }
  void SetIsOn(bool isOn);
  void SetLayerEnable(SoundLayer layer, bool isOn);
  bool GetLayerEnable(SoundLayer layer) const { return !m_Manager->IsLayerMuted(layer); }

  void PlayBgMusic(const std::string& musicName);
  void PlayBgMusic(PavoAudioID audioId) { PlayBgMusic(NameOf(audioId)); }
  void StopBgMusic();
  void PlaySound(const std::string& soundName, bool loop);
  void PlaySound(PavoAudioID audioId, bool loop) { PlaySound(NameOf(audioId), loop); }
  void StopSound();
  void StopSound(const std::string& soundName);
  void StopSound(PavoAudioID audioId) { StopSound(NameOf(audioId)); }

  // Sounds of an object, through its own source. While sounds are muted none starts or stops.
  void PlayOnTarget(SceneObject* target, const std::string& soundName, bool loop);
  void PlayOnTarget(SceneObject* target, PavoAudioID audioId, bool loop) {
    PlayOnTarget(target, NameOf(audioId), loop);
  }
  void StopOnTarget(SceneObject* target);
  void PauseOnTarget(SceneObject* target, bool pause);
  void MuteOnTarget(SceneObject* target, bool mute);
  void PlayTargetSound(SceneObject* target, bool loop);  // with the clip that its source has
  void StopTargetSound(SceneObject* target);
  void StopOnAllTargets();
  void PauseOnAllTargets(bool pause);
  void MuteOnAllTargets(bool mute);

  void StopAll();
  void PauseBgMusic(bool pause) { Pause(SoundLayer::Music, pause); }
  void PauseSound(bool pause) { Pause(SoundLayer::Main, pause); }
  void PauseAll(bool pause);
  void MuteAll(bool mute);  // for a while, such as an ad: the player's own switches stay as they are

 private:
  std::string NameOf(PavoAudioID audioId) const { return m_Data->GetAudioName(audioId); }
  void ResumeLayerSound();
  void Pause(SoundLayer layer, bool pause);
  void Forget(const SceneObject* target);
  std::vector<SceneObject*> Targets() const;

  Inject<framework::SoundManager> m_Manager;
  Inject<IPavoAudioData> m_Data;
  bool m_IsOn = false, isSilenced_ = false;
  std::vector<Ref<SceneObject>> m_TargetSet;
};

// What the publisher's signal for silence runs.
class PavoAudioMuteCommand : public framework::GameCommand<bool> {
 public:
  void Execute(bool mute) override { audio_->MuteAll(mute); }

 private:
  Inject<PavoAudio> audio_;
};

// Plays one sound when its object starts.
class AutoPlayAudio : public framework::GameView {
 public:
  std::string audioName;
  float delayTime = 0;
  bool isLoop = false;
  FIELDS(AutoPlayAudio, audioName, delayTime, isLoop)

 protected:
  void OnStart() override;

 private:
  Routine PlayLater();
  Inject<PavoAudio> audio_;
};

}  // namespace studio
