// A sound that can be played, by any number of players at once. Short ones are decoded whole when they are opened;
// longer ones stay compressed and are decoded while they sound.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Record.h"

namespace engine {

struct StereoSample {
  float left = 0, right = 0;
};

// One reading of a clip from its start.
class SoundReader {
 public:
  virtual ~SoundReader() = default;
  // The samples that follow, valid until the next call; none at the end. A loop joins its end to its start.
  virtual std::span<const StereoSample> Next(bool loop) = 0;
};

// How the game wants a clip played: its row in the table of sounds.
struct SoundUse {
  std::string layer = "Main";
  bool loop = false;
  float gain = 1;
  float tempo = 0;  // beats a minute; 0 for what is no music
  FIELDS(SoundUse, layer, loop, gain, tempo)
};

class SoundClip {
 public:
  // Throws std::runtime_error when the bytes are no Ogg Vorbis.
  explicit SoundClip(std::string ogg);

  std::unique_ptr<SoundReader> Read() const;
  double Seconds() const { return seconds_; }
  int Rate() const { return rate_; }  // samples a second

  std::string name;
  SoundUse use;

 private:
  std::string ogg_;
  std::vector<StereoSample> decoded_;
  double seconds_ = 0;
  int rate_ = 44100;
};

}  // namespace engine
