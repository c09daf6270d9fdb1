// All that is heard. Each sound plays on a layer ("Music", "Main") that has a volume and can be muted as a whole. The
// application owns it, hands it to the world and updates it every frame.
#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/object/Component.h"
#include "engine/sound/Clip.h"

namespace engine {

class ComponentTypes;

struct SoundSettings {
  std::string layer = "Main";
  bool loop = false, muted = false;
  float volume = 1;
  float speed = 1;  // changes the pitch with it
  FIELDS(SoundSettings, layer, loop, muted, volume, speed)
};

class Sound {
 public:
  // Frames: nobody listens, and the frames move the sounds on, so that a game played by script repeats exactly.
  // A machine without a working sound device plays so by itself.
  enum class Output : std::uint8_t { Speakers, Frames };

  // From now on the assets load a SoundClip by its name in the shipped table, with or without "Sounds/" before it.
  Sound(Assets& assets, Output output);
  ~Sound();
  Sound(const Sound&) = delete;

  void PlayOnce(const std::string& name);  // on the layer that the table says
  void StopAll(const std::string& name, double fade = 0);

  void SetLayerVolume(std::string_view layer, float volume);
  void SetLayerMuted(std::string_view layer, bool muted);

  void Update(float seconds);
  void Mix(std::span<StereoSample> out);  // what is heard next; the sound device asks for it

 private:
  friend class SoundSource;
  struct Layer {
    float volume = 1;
    bool muted = false;
  };
  struct Playing;
  class Device;

  std::shared_ptr<Playing> Start(std::shared_ptr<const SoundClip> clip, const SoundSettings& settings, double fade);

  Assets& assets_;
  double owed_ = 0;  // samples that the frames have not taken yet

  std::mutex mutex_;  // the device asks for samples on a thread of its own
  std::map<std::string, Layer, std::less<>> layers_;
  std::vector<std::shared_ptr<Playing>> playing_;

  std::unique_ptr<Device> device_;  // last, so that it falls silent first
};

// Plays one clip at a time for its object, which may have several sources; it falls silent when the object is
// deactivated or destroyed. Changed settings are heard from the next frame on.
class SoundSource : public Component, public SoundSettings {
 public:
  FIELDS_AFTER(SoundSettings, SoundSource, clip_, playOnCreated)

  ~SoundSource() override { Stop(); }

  bool playOnCreated = false;  // and whenever the object becomes active again

  const std::shared_ptr<SoundClip>& Clip() const { return clip_; }
  void SetClip(std::shared_ptr<SoundClip> clip);  // stops the one before; none plays silence

  void Play(double fade = 0);  // goes on after a pause, else starts anew
  void Pause();
  void Stop(double fade = 0);  // free for the next clip at once, while the old one fades away
  bool IsPlaying() const;      // false while paused
  bool IsPaused() const;

 protected:
  void OnEnable() override;
  void OnDisable() override { Stop(); }

 private:
  std::shared_ptr<SoundClip> clip_;
  std::shared_ptr<Sound::Playing> playing_;
};

void AddSoundTypes(ComponentTypes& types);

}  // namespace engine
