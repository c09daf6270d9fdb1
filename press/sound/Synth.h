// The synthesiser: drums, basses, leads and all effects. An instrument is a list of layers that sound together.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "press/sound/Buffer.h"

namespace press::sound {

enum class Wave : std::uint8_t { Sine, Triangle, Saw, Pulse, Noise, Cloth, Metal, Voice, Bell, Bar, Glass, Coin };

// Written as a line of text: the wave, then name=value; the names stand in brackets.
// Times are seconds, pitches semitones, gains decibels, frequencies hertz.
struct Layer {
  Wave wave = Wave::Sine;
  std::vector<float> notes;               // [notes=D5,E5] played one after another, `step` apart
  float frequency = 0;                    // [f] 0 follows the note
  float transpose = 0;                    // [tr]
  float start = 0;                        // [at]
  float length = 0;                       // [len] held for; 0 = as long as the note
  float attack = .001f, hold = 0;         // [a hold]
  float decay = .1f;                      // [d] time to -20 dB
  float sustain = 0;                      // [s] 0 to 1
  float release = .05f;                   // [r] time to -20 dB
  float gain = 0, pan = 0;                // [g pan]
  float drop = 0, dropTime = .03f;        // [drop dt] starts so much higher and falls with this time constant
  float arc = 0;                          // [arc] rises by so much in the middle of the length
  float vibrato = 0, vibratoRate = 5.5f;  // [vib vr]
  float voices = 1;                       // [n] in unison,
  float detune = 12, width = .8f;         // [det wide] spread in cents and in space
  float pulseWidth = .5f;                 // [pw]
  float highPass = 0, bandPass = 0, lowPass = 0, resonance = .7f;  // [hp bp lp q]
  float open = 0, openTime = .1f;    // [fe ft] band and low pass start so many octaves higher, time constant
  float drive = 0;                   // [drive]
  float grain = 90;                  // [grain] how many times a second the roughness of cloth changes
  float vowelFrom = 0, vowelTo = 0;  // [v0 v1] of a voice: 0 a, 1 o, 2 u, 3 e, 4 i

  float times = 1, step = 0;            // [times step] so many copies, so far apart
  float pace = 1, climb = 0, fade = 0;  // [acc up fade] from one to the next: factor of the step, pitch, gain
  float over = 0;                       // [over] strewn at random over so long,
  float thinFirst = 0, thinLast = 0;    // [rise fall] and thin at first and at last for so long
  float anyTime = 0, anyPitch = 0, anyGain = 0, anyPan = 0;  // [jt jf jg jp] chance in each,
  float anyDecay = 0;                                        // [jd] 0 to 1
  float people = 1;  // [people] so many do this, each with their own pitch, gain, place and pace
};
using Instrument = std::vector<Layer>;

Layer ReadLayer(std::string_view line);  // throws std::runtime_error

// Adds one note to the sound, from `start` for `length` seconds. Layers of a fixed frequency ignore its pitch.
void Play(const Instrument& instrument, float note, float velocity, double start, double length, std::uint32_t seed,
          Buffer& out);

}  // namespace press::sound
