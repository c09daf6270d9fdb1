// Everything that happens to a sound after its notes. Rings are run through twice and the second round is kept, so
// that rooms, echoes and levels also close without a seam.
#pragma once

#include <filesystem>
#include <string>

#include "press/sound/Buffer.h"

namespace press::sound {

void AddReverb(const Buffer& send, float seconds, float brightness, Buffer& out);
void AddEcho(const Buffer& send, double seconds, float feedback, Buffer& out);  // from side to side
void Equalise(Buffer& sound, float highPass, float lowShelf, float highShelf);  // hertz; decibels at 150 Hz and 6 kHz

float Loudness(const Buffer& sound);       // LUFS, gated, after ITU-R BS.1770
float HeardLoudness(const Buffer& sound);  // the same; under 4 s, where its window fails, over the sounding part
float TruePeak(const Buffer& sound);       // dB, four times oversampled
void Scale(Buffer& sound, float decibels);
void Compress(Buffer& sound, float threshold, float ratio);  // slow and soft, for the sum
void Limit(Buffer& sound, float ceiling);                    // looks ahead, so that it never clips

void WriteOgg(const Buffer& sound, const std::filesystem::path& file, float quality, const std::string& title);

}  // namespace press::sound
