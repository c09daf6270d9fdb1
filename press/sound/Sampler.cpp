#include "press/sound/Sampler.h"

#include <fluidsynth.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <memory>
#include <stdexcept>
#include <tuple>

namespace press::sound {

namespace {

struct Preset {
  int bank = 0, number = 0;
};

Preset ReadPreset(const std::string& instrument) {
  int first = 0, second = 0;
  if (std::sscanf(instrument.c_str(), "kit:%d/%d", &first, &second) == 2) return {128, first};
  const int count = std::sscanf(instrument.c_str(), "gm:%d/%d", &first, &second);
  if (count == 2) return {first, second};
  if (count == 1) return {0, first};
  throw std::runtime_error("no such instrument: " + instrument);
}

using Settings = std::unique_ptr<fluid_settings_t, decltype(&delete_fluid_settings)>;
using Synth = std::unique_ptr<fluid_synth_t, decltype(&delete_fluid_synth)>;

Settings MakeSettings() {
  Settings settings(new_fluid_settings(), delete_fluid_settings);
  fluid_settings_setnum(settings.get(), "synth.sample-rate", sampleRate);
  fluid_settings_setnum(settings.get(), "synth.gain", .6);
  fluid_settings_setint(settings.get(), "synth.reverb.active", 0);
  fluid_settings_setint(settings.get(), "synth.chorus.active", 0);
  fluid_settings_setint(settings.get(), "synth.dynamic-sample-loading", 1);
  return settings;
}

void Send(fluid_synth_t* synth, const KeyEvent& event) {
  if (event.velocity)
    fluid_synth_noteon(synth, 0, event.key, event.velocity);
  else
    fluid_synth_noteoff(synth, 0, event.key);
}

}  // namespace

void PlaySampled(const std::string& instrument, std::vector<KeyEvent> events, const std::filesystem::path& soundFont,
                 Buffer& out) {
  const Preset preset = ReadPreset(instrument);
  const Settings settings = MakeSettings();
  const Synth synth(new_fluid_synth(settings.get()), delete_fluid_synth);
  const int font = fluid_synth_sfload(synth.get(), soundFont.c_str(), 0);
  if (font < 0) throw std::runtime_error("cannot read the sound font " + soundFont.string());
  if (fluid_synth_program_select(synth.get(), 0, font, preset.bank, preset.number))
    throw std::runtime_error("no such instrument: " + instrument);
  fluid_synth_set_interp_method(synth.get(), -1, FLUID_INTERP_7THORDER);

  // Ends before beginnings, so that a repeated key is not cut by its own predecessor.
  std::sort(events.begin(), events.end(), [](const KeyEvent& one, const KeyEvent& other) {
    return std::tie(one.at, one.velocity, one.key) < std::tie(other.at, other.velocity, other.key);
  });
  constexpr int block = 64;
  float left[block], right[block];
  std::size_t next = 0;
  for (std::int64_t at = events.front().at, quiet = 0; next < events.size() || quiet < sampleRate / 4; at += block) {
    if (at > events.back().at + 12 * sampleRate) throw std::runtime_error(instrument + " never falls silent");
    for (; next < events.size() && events[next].at < at + block; ++next) Send(synth.get(), events[next]);
    fluid_synth_write_float(synth.get(), block, left, 0, 1, right, 0, 1);
    float loud = 0;
    for (int i = 0; i < block; ++i) {
      out.Add(at + i, left[i], right[i]);
      loud = std::max(loud, std::fabs(left[i]) + std::fabs(right[i]));
    }
    quiet = loud < 1e-4f ? quiet + block : 0;
  }
}

}  // namespace press::sound
