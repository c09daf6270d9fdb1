// Plays named sounds on two layers, each of which can be muted, paused and stopped as a whole. What the player mutes is
// remembered; silence that somebody asks for, such as an ad, is not.
//
//   sounds->PlaySound({"sfx/collect", "sfx/buy_item"}, SoundLayer::Main, false);  // one of them, by chance
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/data/Record.h"
#include "framework/kernel/Settings.h"
#include "framework/kernel/Views.h"

namespace engine {
class Random;
class SoundSource;
}  // namespace engine

namespace framework {

enum class SoundLayer { Music, Main };
ENUM_NAMES(SoundLayer, Music, Main)
inline constexpr SoundLayer soundLayers[] = {SoundLayer::Music, SoundLayer::Main};

struct SoundManagerReadySignal : engine::Signal<> {};
struct PauseGameMusicSignal : engine::Signal<bool> {};  // true: the game is to be silent
struct VibrationSignal : engine::Signal<> {};

// The names behind the framework's own sound events.
struct SoundMapping {
  using Names = std::vector<std::string>;
  Names GeneralButtonClick{"general_button"}, MenuSlideIn{"menu_slide_in"}, MenuSlideOut{"menu_slide_out"};
  Names MatchStart{"match_start"}, MatchEndList{"match_start"};
  FIELDS(SoundMapping, GeneralButtonClick, MenuSlideIn, MenuSlideOut, MatchStart, MatchEndList)
};

// The sources that the sounds come from. They are used again, and live as long as the game.
class SoundManagerPlayer : public Component {
 public:
  struct SoundManagerClip {
    SoundLayer layer;
    std::string audioClipPath;  // what it played last
    Ref<engine::SoundSource> audioSource;
    double playUntil = 0;  // game time at which a timed loop ends; 0 for all else
  };
  std::vector<SoundManagerClip> clips;

  SoundManagerClip& Play(SoundLayer layer, const std::string& path, bool isLooping);

 protected:
  void OnUpdate(float seconds) override;

 private:
  SoundManagerClip& FindFreeAudioSource(SoundLayer layer, const std::string& path);
};

class SoundManager {
 public:
  using Names = std::vector<std::string>;
  void PostConstruct();

  void PlaySound(const Names& soundList, SoundLayer layer, bool isLooping);
  // A loop that ends after some seconds. Asked again while it plays, it goes on that much longer.
  void PlayTimedSound(const Names& type, SoundLayer layer, float timeToPlay);
  void StopSound(const Names& soundList, SoundLayer layer);
  bool IsClipPlaying(const std::string& clipName, SoundLayer layer) const;  // "Sounds/" included

  void StopSoundLayer(SoundLayer layer);
  void StartSoundLayer(SoundLayer layer);
  void PauseSoundLayer(SoundLayer layer);
  void UnPauseSoundLayer(SoundLayer layer);
  void PauseAllLayers();
  void UnPauseAllLayers();

  // The player's choice, kept for the next run.
  void MuteSoundLayer(SoundLayer layer) { SetMuted(layer, true); }
  void UnMuteSoundLayer(SoundLayer layer) { SetMuted(layer, false); }
  bool IsLayerMuted(SoundLayer layer) const { return StateOf(layer).isMuted; }
  // Silence for a while, after which the player's choice holds again.
  void MuteAllLayers() { SetSilent(true); }
  void UnMuteAllLayers() { SetSilent(false); }

  const SoundMapping& Map();  // the asset "CustomSoundMapping", else "SoundMapping"; without either, no names

 private:
  struct LayerState {
    bool isMuted = false, isPaused = false;
  };
  const LayerState& StateOf(SoundLayer layer) const { return layers_[static_cast<std::size_t>(layer)]; }
  LayerState& StateOf(SoundLayer layer) { return layers_[static_cast<std::size_t>(layer)]; }
  std::string PickPath(const Names& names) const;  // of one of them; empty when there is none
  void SetMuted(SoundLayer layer, bool muted);
  void SetSilent(bool silent);
  void Apply(SoundLayer layer) const;
  template <class Act>
  void ForEachClip(SoundLayer layer, Act act) const;

  Inject<GameApplication> kernel_;
  Inject<QVPreferences> preferences_;
  Inject<engine::Random> random_;
  Inject<SoundManagerReadySignal> soundManagerReadySignal;
  Ref<SoundManagerPlayer> _player;
  std::array<LayerState, std::size(soundLayers)> layers_;
  bool isSilent_ = false;
  std::shared_ptr<SoundMapping> map_;
};

// What PauseGameMusicSignal can be bound to by a game that plays all its sound through the manager.
class PauseGameMusicCommand : public GameCommand<bool> {
 public:
  void Execute(bool mute) override;

 private:
  Inject<SoundManager> soundManager;
};

void BindSound(Context& main);

}  // namespace framework
