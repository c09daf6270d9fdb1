// All that is heard. Sounds are known by the names of the shipped table; each plays on a layer ("Music", "Main") that
// has a volume and can be muted as a whole. The application owns it and gives it every frame.
#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Json.h"
#include "engine/sound/Clip.h"

namespace engine {

struct SoundSettings {
  std::string layer = "Main";
  bool loop = false, muted = false;
  float volume = 1;
  float speed = 1;  // changes the pitch with it
};

class Sound {
 public:
  // Frames: nobody listens, and the frames move the sounds on, so that a game played by script repeats exactly.
  // A machine without a working sound device plays so by itself.
  enum class Output : std::uint8_t { Speakers, Frames };

  Sound(std::filesystem::path data, Output output);
  ~Sound();
  Sound(const Sound&) = delete;

  // None, with one warning, when there is no such sound. The path of a resource ("Sounds/" and the name) serves too.
  std::shared_ptr<const SoundClip> Clip(std::string_view name);

  void PlayOnce(std::string_view name);
  void StopAll(std::string_view name, double fade = 0);  // whoever plays it

  void SetLayerVolume(std::string_view layer, float volume);
  void SetLayerMuted(std::string_view layer, bool muted);

  void Update(double seconds);
  void Mix(std::span<StereoSample> out);  // what is heard next; the sound device asks for it

 private:
  friend class SoundPlayer;
  struct Layer {
    float volume = 1;
    bool muted = false;
  };
  struct Playing;
  class Device;

  std::shared_ptr<Playing> Start(std::shared_ptr<const SoundClip> clip, SoundSettings settings, double fade);

  std::filesystem::path data_;
  Json table_;  // by name: layer, loop, gain and, for music, tempo
  std::map<std::string, std::shared_ptr<const SoundClip>, std::less<>> clips_;
  double owed_ = 0;  // samples that the frames have not taken yet

  std::mutex mutex_;  // the device asks for samples on a thread of its own
  std::map<std::string, Layer, std::less<>> layers_;
  std::vector<std::shared_ptr<Playing>> playing_;

  std::unique_ptr<Device> device_;  // last, so that it falls silent first
};

// Plays one clip at a time, as often as wanted. What still sounds ends with it.
class SoundPlayer {
 public:
  explicit SoundPlayer(Sound& sound) : sound_(sound) {}
  ~SoundPlayer() { Stop(); }
  SoundPlayer(const SoundPlayer&) = delete;

  const std::shared_ptr<const SoundClip>& Clip() const { return clip_; }
  void SetClip(std::shared_ptr<const SoundClip> clip);  // stops the one before; none plays silence
  const SoundSettings& Settings() const { return settings_; }
  void SetSettings(SoundSettings settings);  // heard at once

  void Play(double fade = 0);  // goes on after a pause, else starts anew
  void Pause();
  void Stop(double fade = 0);  // free for the next clip at once, while the old one fades away
  bool IsPlaying() const;      // false while paused

 private:
  Sound& sound_;
  std::shared_ptr<const SoundClip> clip_;
  SoundSettings settings_;
  std::shared_ptr<Sound::Playing> playing_;
};

}  // namespace engine
