// A piece of music, read from a .song text. The README of the sound texts shows how to write one.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "press/sound/Words.h"

namespace press::sound {

struct Note {
  double start, length;  // in steps, four to a beat
  float pitch, velocity;
};

enum class PartKind : std::uint8_t { Line, Chord, Arp, Bass, Drum };

struct Part {
  std::string name;
  PartKind kind = PartKind::Line;
  std::string source;  // gm:73, gm:8/24 (bank/preset), kit:0/38 (kit/key) or an instrument of our own
  int line = 0;
  Settings settings;
  std::vector<Note> notes;

  bool IsSampled() const { return source.find(':') != std::string::npos; }
};

struct Chord {
  double start = 0;
  std::string name;
  int root = 0, bass = 0;  // 0 to 11
  std::vector<int> tones;  // above the root
};

struct Song {
  std::filesystem::path file;
  std::string title;
  Settings settings;
  std::vector<Part> parts;
  std::vector<Chord> chords;
  double steps = 0;

  int BarSteps() const { return static_cast<int>(settings.Get("beats", 4)) * 4; }
  double Seconds(double step) const;  // where a step sounds, swing included
  const Chord& ChordAt(double step) const;
};

Song ReadSong(const std::filesystem::path& file);  // throws Fault

}  // namespace press::sound
