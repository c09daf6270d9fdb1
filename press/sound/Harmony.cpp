#include "press/sound/Harmony.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>

namespace press::sound {

namespace {

const std::map<std::string, std::vector<int>> qualities = {
    {"", {0, 4, 7}},
    {"m", {0, 3, 7}},
    {"7", {0, 4, 7, 10}},
    {"maj7", {0, 4, 7, 11}},
    {"m7", {0, 3, 7, 10}},
    {"6", {0, 4, 7, 9}},
    {"m6", {0, 3, 7, 9}},
    {"9", {0, 4, 7, 10, 14}},
    {"maj9", {0, 4, 7, 11, 14}},
    {"m9", {0, 3, 7, 10, 14}},
    {"add9", {0, 4, 7, 14}},
    {"madd9", {0, 3, 7, 14}},
    {"69", {0, 4, 7, 9, 14}},
    {"sus4", {0, 5, 7}},
    {"sus2", {0, 2, 7}},
    {"7sus4", {0, 5, 7, 10}},
    {"9sus4", {0, 5, 7, 10, 14}},
    {"dim", {0, 3, 6}},
    {"dim7", {0, 3, 6, 9}},
    {"m7b5", {0, 3, 6, 10}},
    {"aug", {0, 4, 8}},
    {"13", {0, 4, 7, 10, 14, 21}},
    {"7b9", {0, 4, 7, 10, 13}},
    {"m11", {0, 3, 7, 10, 14, 17}},
    {"5", {0, 7}},
};

// "F#m7" begins with the pitch 6 and goes on at its "m".
int ReadPitchClass(const std::string& name, std::size_t& end) {
  end = std::min<std::size_t>(1, name.size());
  while (end < name.size() && (name[end] == '#' || name[end] == 'b')) ++end;
  return (static_cast<int>(ReadNote(name.substr(0, end) + "4")) + 120) % 12;
}

bool Holds(const Chord& chord, int tone) {
  return std::any_of(chord.tones.begin(), chord.tones.end(), [&](int own) { return own % 12 == tone; });
}

// Tones that colour a chord instead of spoiling it.
bool Colours(const Chord& chord, int tone) {
  if (tone == 9) return Holds(chord, 10) ? Holds(chord, 4) : !Holds(chord, 8);
  return tone == 2 || (tone == 5 && Holds(chord, 3)) || (tone == 11 && Holds(chord, 4) && !Holds(chord, 10));
}

// A leaning note that steps to its goal is a pleasure, a longer one a mistake.
bool Leans(const Note& note, const Note* next) {
  return next && std::fabs(next->pitch - note.pitch) <= 2 && note.length <= 4 && next->start - note.start <= 4;
}

const char* Name(float pitch) {
  constexpr const char* names[] = {"C", "C#", "D", "Eb", "E", "F", "F#", "G", "Ab", "A", "Bb", "B"};
  return names[static_cast<int>(pitch) % 12];
}

std::string Place(const Song& song, double step) {
  const int bar = song.BarSteps(), at = static_cast<int>(step);
  return "bar " + std::to_string(at / bar + 1) + " step " + std::to_string(at % bar + 1);
}

void FindForeignTones(const Song& song, const Part& part, std::vector<std::string>& found) {
  for (std::size_t i = 0; i < part.notes.size(); ++i) {
    const Note& note = part.notes[i];
    if (static_cast<int>(note.start) % 4 || note.length < 2) continue;
    const Chord& chord = song.ChordAt(note.start);
    const int pitch = static_cast<int>(note.pitch), above = (pitch - chord.root + 120) % 12;
    if (Holds(chord, above) || Colours(chord, above) || pitch % 12 == chord.bass) continue;
    if (!Leans(note, i + 1 < part.notes.size() ? &part.notes[i + 1] : nullptr))
      found.push_back(Place(song, note.start) + " " + part.name + ": " + Name(note.pitch) + " over " + chord.name);
  }
}

void FindRubs(const Song& song, const Part& one, const Part& two, std::vector<std::string>& found) {
  for (const Note& a : one.notes)
    for (const Note& b : two.notes) {
      const double start = std::max(a.start, b.start);
      const double both = std::min(a.start + a.length, b.start + b.length) - start;
      const int apart = std::abs(static_cast<int>(a.pitch) - static_cast<int>(b.pitch));
      const bool strong = static_cast<int>(start) % 4 == 0;
      if (both >= (strong ? 2 : 3) && (apart == 1 || apart == 13))
        found.push_back(Place(song, start) + " " + one.name + " " + Name(a.pitch) + " rubs " + two.name + " " +
                        Name(b.pitch) + " over " + song.ChordAt(start).name);
    }
}

}  // namespace

Chord ReadChord(const std::string& name, double start) {
  Chord chord{start, name, 0, 0, {}};
  const auto slash = name.find('/');
  std::size_t end = 0;
  chord.root = chord.bass = ReadPitchClass(name, end);
  const auto quality = qualities.find(name.substr(end, slash == std::string::npos ? slash : slash - end));
  if (quality == qualities.end()) throw std::runtime_error("unknown chord '" + name + "'");
  chord.tones = quality->second;
  if (slash != std::string::npos) chord.bass = ReadPitchClass(name.substr(slash + 1), end);
  return chord;
}

std::vector<int> Voice(const Chord& chord, int low, int high, const std::vector<int>& before) {
  std::vector<int> tones = chord.tones;
  if (tones.size() > 4) tones.erase(tones.begin());  // the bass has the root
  if (tones.size() > 4) tones.erase(std::find(tones.begin(), tones.end(), 7));

  const auto cost = [&](const std::vector<int>& voicing) {
    float sum = 0;
    if (voicing.front() < low) sum += 20.f * static_cast<float>(low - voicing.front());
    if (voicing.back() > high) sum += 20.f * static_cast<float>(voicing.back() - high);
    for (std::size_t i = 1; i < voicing.size(); ++i)
      if (voicing[i] - voicing[i - 1] == 1) sum += 6;
    for (std::size_t i = 0; i < voicing.size(); ++i) {
      const float goal = before.empty() ? static_cast<float>(low + high) / 2.f
                                        : static_cast<float>(before[std::min(i, before.size() - 1)]);
      sum += std::fabs(static_cast<float>(voicing[i]) - goal);
    }
    return sum;
  };

  std::vector<int> best;
  float bestCost = 1e9f;
  for (std::size_t turn = 0; turn < tones.size(); ++turn)
    for (int octave = 1; octave < 9; ++octave) {
      std::vector<int> voicing;
      for (std::size_t i = 0; i < tones.size(); ++i) {
        int note = octave * 12 + (chord.root + tones[(turn + i) % tones.size()]) % 12;
        while (!voicing.empty() && note <= voicing.back()) note += 12;
        voicing.push_back(note);
      }
      if (const float now = cost(voicing); now < bestCost) {
        bestCost = now;
        best = voicing;
      }
    }
  return best;
}

bool Rubs(const Song& song, const Part& part, double from, double to, int pitch) {
  for (const Part& other : song.parts) {
    if (&other == &part) return false;
    if (other.kind != PartKind::Line && other.kind != PartKind::Chord) continue;
    for (const Note& note : other.notes) {
      const int apart = std::abs(static_cast<int>(note.pitch) - pitch);
      const double both = std::min(to, note.start + note.length) - std::max(from, note.start);
      if ((apart == 1 || apart == 13) && both >= 2) return true;
    }
  }
  return false;
}

std::vector<std::string> FindDissonance(const Song& song) {
  std::vector<std::string> found;
  for (const Part& part : song.parts)
    if (part.kind == PartKind::Line) FindForeignTones(song, part, found);
  for (std::size_t one = 0; one < song.parts.size(); ++one)
    for (std::size_t two = one + 1; two < song.parts.size(); ++two)
      if (song.parts[one].kind != PartKind::Drum && song.parts[two].kind != PartKind::Drum)
        FindRubs(song, song.parts[one], song.parts[two], found);
  return found;
}

}  // namespace press::sound
