// What sounds well together.
#pragma once

#include <string>
#include <vector>

#include "press/sound/Score.h"

namespace press::sound {

Chord ReadChord(const std::string& name, double start);  // throws std::runtime_error

// The inversion between the two keys that moves least from the one before, without semitones that rub.
std::vector<int> Voice(const Chord& chord, int low, int high, const std::vector<int>& before);

// Whether a note would lie a semitone beside one of an earlier part. Accompaniment then leaves it out.
bool Rubs(const Song& song, const Part& part, double from, double to, int pitch);

// What an ear would stumble over: tones foreign to the chord on strong beats, semitones that rub.
std::vector<std::string> FindDissonance(const Song& song);

}  // namespace press::sound
