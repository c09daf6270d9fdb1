#include "engine/sound/Sound.h"

#include <SDL.h>

#include <array>
#include <atomic>
#include <cmath>

#include "engine/data/Json.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

constexpr int rate = 44100;
constexpr double softly = 0.01;  // a sound cut within one sample clicks

float Towards(float value, float target, float step) {
  return value < target ? std::min(value + step, target) : std::max(value - step, target);
}

float StepFor(double seconds) {
  return static_cast<float>(1 / (std::max(seconds, softly) * rate));
}

}  // namespace

// One playing of a clip. The game's thread sets it, whichever thread mixes moves it on.
struct Sound::Playing {
  std::shared_ptr<const SoundClip> clip;
  std::unique_ptr<SoundReader> reader;
  SoundSettings settings;
  const Layer* layer = nullptr;
  bool paused = false;
  bool leaving = false;
  std::atomic<bool> ended = false;

  float level = 0;  // volumes and mutes together, followed softly
  float fade = 1, fadeStep = StepFor(0);
  std::span<const StereoSample> ahead;
  StereoSample here, next;
  double between = 0;  // from here to next
  bool atEnd = false;

  float Level() const {
    if (paused || settings.muted || layer->muted) return 0;
    return clip->gain * settings.volume * layer->volume;
  }
  void Leave(double seconds) {
    leaving = true;
    fadeStep = StepFor(seconds);
  }
  void Advance() {
    here = next;
    if (ahead.empty()) ahead = reader->Next(settings.loop);
    if (ahead.empty()) {
      if (std::exchange(atEnd, true)) ended = true;
      next = {};
    } else {
      next = ahead.front();
      ahead = ahead.subspan(1);
    }
  }
  void AddTo(std::span<StereoSample> out) {
    const float wanted = Level();
    if (paused && level == 0) {
      ended = ended || leaving;
      return;
    }
    const double step = clip->Rate() * std::max(settings.speed, 0.0f) / rate;
    for (StereoSample& sample : out) {
      level = Towards(level, wanted, StepFor(0));
      fade = Towards(fade, leaving ? 0.0f : 1.0f, fadeStep);
      if (leaving && fade == 0) ended = true;
      if (ended) return;
      const auto share = static_cast<float>(between);
      sample.left += std::lerp(here.left, next.left, share) * level * fade;
      sample.right += std::lerp(here.right, next.right, share) * level * fade;
      for (between += step; between >= 1 && !ended; between -= 1) Advance();
    }
  }
};

class Sound::Device {
 public:
  explicit Device(Sound& sound) {
    SDL_AudioSpec wanted{};
    wanted.freq = rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.userdata = &sound;
    wanted.callback = [](void* self, Uint8* bytes, int length) {
      const auto count = static_cast<std::size_t>(length) / sizeof(StereoSample);
      static_cast<Sound*>(self)->Mix({reinterpret_cast<StereoSample*>(bytes), count});
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) id_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (id_ == 0) Warn("There is no sound: {}", SDL_GetError());
    if (id_ != 0) SDL_PauseAudioDevice(id_, 0);
  }
  ~Device() {
    if (id_ != 0) SDL_CloseAudioDevice(id_);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  Device(const Device&) = delete;
  bool Works() const { return id_ != 0; }

 private:
  SDL_AudioDeviceID id_ = 0;
};

Sound::Sound(std::filesystem::path data, Output output) : data_(std::move(data)) {
  const auto table = ReadFile(data_ / "sounds.json");
  if (table) {
    table_ = Json::Parse(*table);
  } else {
    Warn("The table of sounds is missing: {}", (data_ / "sounds.json").string());
  }
  if (output == Output::Speakers) device_ = std::make_unique<Device>(*this);
}

Sound::~Sound() = default;

std::shared_ptr<const SoundClip> Sound::Clip(std::string_view name) {
  if (constexpr std::string_view folder = "Sounds/"; name.starts_with(folder)) name.remove_prefix(folder.size());
  if (const auto known = clips_.find(name); known != clips_.end()) return known->second;
  std::shared_ptr<SoundClip> clip;
  try {
    const Json* row = table_.Find(name);
    auto ogg = row ? ReadFile(data_ / fmt::format("sounds/{}.ogg", name)) : std::nullopt;
    if (!ogg) throw std::runtime_error("it is not there");
    clip = std::make_shared<SoundClip>(std::move(*ogg));
    clip->name = name;
    if (const Json& layer = (*row)["layer"]; layer.IsText()) clip->layer = layer.AsText();
    if (const Json& gain = (*row)["gain"]; gain.IsNumber()) clip->gain = static_cast<float>(gain.AsNumber());
    clip->loop = (*row)["loop"].AsBool();
    clip->tempo = static_cast<float>((*row)["tempo"].AsNumber());
  } catch (const std::runtime_error& fault) {
    Warn("The sound {} cannot be played: {}", name, fault.what());
    clip = nullptr;
  }
  return clips_.emplace(name, std::move(clip)).first->second;
}

std::shared_ptr<Sound::Playing> Sound::Start(std::shared_ptr<const SoundClip> clip, SoundSettings settings,
                                             double fade) {
  auto playing = std::make_shared<Playing>();
  playing->reader = clip->Read();
  playing->clip = std::move(clip);
  playing->settings = std::move(settings);
  playing->fade = fade > 0 ? 0.0f : 1.0f;
  playing->fadeStep = StepFor(fade);
  playing->Advance();
  playing->Advance();
  const std::lock_guard lock(mutex_);
  playing->layer = &layers_[playing->settings.layer];
  playing->level = playing->Level();
  playing_.push_back(playing);
  return playing;
}

void Sound::PlayOnce(std::string_view name) {
  if (const auto clip = Clip(name)) Start(clip, {.layer = clip->layer}, 0);
}

void Sound::StopAll(std::string_view name, double fade) {
  const auto clip = Clip(name);
  const std::lock_guard lock(mutex_);
  for (const auto& playing : playing_)
    if (playing->clip == clip) playing->Leave(fade);
}

void Sound::SetLayerVolume(std::string_view layer, float volume) {
  const std::lock_guard lock(mutex_);
  layers_[std::string(layer)].volume = volume;
}

void Sound::SetLayerMuted(std::string_view layer, bool muted) {
  const std::lock_guard lock(mutex_);
  layers_[std::string(layer)].muted = muted;
}

void Sound::Update(double seconds) {
  if (!device_ || !device_->Works()) {
    std::array<StereoSample, 1024> unheard;
    for (owed_ += seconds * rate; owed_ >= 1;) {
      const std::size_t count = std::min(unheard.size(), static_cast<std::size_t>(owed_));
      Mix({unheard.data(), count});
      owed_ -= static_cast<double>(count);
    }
  }
  std::vector<std::shared_ptr<Playing>> ended;  // freed after the lock, so that the speakers need not wait
  const std::lock_guard lock(mutex_);
  const auto end = std::partition(playing_.begin(), playing_.end(), [](const auto& one) { return !one->ended; });
  ended.assign(std::make_move_iterator(end), std::make_move_iterator(playing_.end()));
  playing_.erase(end, playing_.end());
}

void Sound::Mix(std::span<StereoSample> out) {
  std::fill(out.begin(), out.end(), StereoSample());
  const std::lock_guard lock(mutex_);
  for (const auto& playing : playing_)
    if (!playing->ended) playing->AddTo(out);
  for (StereoSample& sample : out) {
    sample = {std::clamp(sample.left, -1.0f, 1.0f), std::clamp(sample.right, -1.0f, 1.0f)};
  }
}

void SoundPlayer::SetClip(std::shared_ptr<const SoundClip> clip) {
  if (clip == clip_) return;
  Stop();
  clip_ = std::move(clip);
}

void SoundPlayer::SetSettings(SoundSettings settings) {
  settings_ = std::move(settings);
  if (!playing_) return;
  const std::lock_guard lock(sound_.mutex_);
  playing_->settings = settings_;
  playing_->layer = &sound_.layers_[settings_.layer];
}

void SoundPlayer::Play(double fade) {
  if (playing_ && playing_->paused && !playing_->leaving) {
    const std::lock_guard lock(sound_.mutex_);
    playing_->paused = false;
    return;
  }
  Stop();
  if (clip_) playing_ = sound_.Start(clip_, settings_, fade);
}

void SoundPlayer::Pause() {
  if (!IsPlaying()) return;
  const std::lock_guard lock(sound_.mutex_);
  playing_->paused = true;
}

void SoundPlayer::Stop(double fade) {
  if (const auto playing = std::exchange(playing_, nullptr)) {
    const std::lock_guard lock(sound_.mutex_);
    playing->Leave(fade);
  }
}

bool SoundPlayer::IsPlaying() const {
  return playing_ && !playing_->paused && !playing_->leaving && !playing_->ended;
}

}  // namespace engine
