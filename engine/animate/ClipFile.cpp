// The shipped form of a clip: little-endian, turns in 48 bits, everything else in 16 bits between its track's bounds.
#include <array>
#include <cmath>
#include <cstring>

#include "engine/animate/Clip.h"

namespace engine {

namespace {

constexpr std::string_view mark = "SPCLIP1\n";

int Width(Property property) {
  switch (property) {
    case Property::Turn:
      return 4;
    case Property::Alpha:
    case Property::Shape:
      return 1;
    default:
      return 3;
  }
}

// ---- 48 bits: the place of the largest part, and the three others, which lie within +-sqrt(1/2)

constexpr float turnStep = 0.70710678f / 16383;

std::array<std::uint16_t, 3> PackTurn(const glm::vec4& turn) {
  int largest = 0;
  for (int i = 1; i < 4; ++i)
    if (std::abs(turn[i]) > std::abs(turn[largest])) largest = i;
  const float sign = turn[largest] < 0 ? -1.f : 1.f;
  std::array<std::uint16_t, 3> packed{};
  for (int i = 0, at = 0; i < 4; ++i)
    if (i != largest) packed[at++] = static_cast<std::uint16_t>(std::lround(sign * turn[i] / turnStep) + 16384);
  packed[0] |= static_cast<std::uint16_t>((largest & 1) << 15);
  packed[1] |= static_cast<std::uint16_t>((largest >> 1) << 15);
  return packed;
}

glm::vec4 UnpackTurn(const std::array<std::uint16_t, 3>& packed) {
  const int largest = packed[0] >> 15 | packed[1] >> 15 << 1;
  glm::vec4 turn(0);
  for (int i = 0, at = 0; i < 4; ++i)
    if (i != largest) turn[i] = static_cast<float>((packed[at++] & 0x7FFF) - 16384) * turnStep;
  turn[largest] = std::sqrt(std::max(0.f, 1 - glm::dot(turn, turn)));
  return turn;
}

class Writer {
 public:
  template <class T>
  void Put(T value) {
    bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
  }
  void Text(const std::string& text) {
    assert(text.size() < 256);
    Put(static_cast<std::uint8_t>(text.size()));
    bytes += text;
  }
  std::string bytes{mark};
};

class Reader {
 public:
  explicit Reader(std::string_view bytes) : bytes_(bytes) {}
  std::string_view Take(std::size_t size) {
    if (size > bytes_.size()) throw Clip::Fault("the clip ends too early");
    const std::string_view taken = bytes_.substr(0, size);
    bytes_.remove_prefix(size);
    return taken;
  }
  template <class T>
  T Get() {
    T value;
    std::memcpy(&value, Take(sizeof value).data(), sizeof value);
    return value;
  }
  float Number() {
    const auto value = Get<float>();
    if (!std::isfinite(value)) throw Clip::Fault("the clip holds something that is no number");
    return value;
  }
  std::string Text() { return std::string(Take(Get<std::uint8_t>())); }
  bool Done() const { return bytes_.empty(); }

 private:
  std::string_view bytes_;
};

void WriteKeys(const Track& track, Writer& out) {
  if (track.target.property == Property::Turn) {
    for (const glm::vec4& key : track.keys)
      for (const std::uint16_t part : PackTurn(key)) out.Put(part);
    return;
  }
  for (int i = 0; i < Width(track.target.property); ++i) {
    float low = track.keys.front()[i], high = low;
    for (const glm::vec4& key : track.keys) low = std::min(low, key[i]), high = std::max(high, key[i]);
    out.Put(low);
    out.Put(high);
    if (high > low)
      for (const glm::vec4& key : track.keys)
        out.Put(static_cast<std::uint16_t>(std::lround((key[i] - low) / (high - low) * 65535)));
  }
}

void ReadKeys(Track& track, Reader& in) {
  if (track.target.property == Property::Turn) {
    for (glm::vec4& key : track.keys) {
      key = UnpackTurn({in.Get<std::uint16_t>(), in.Get<std::uint16_t>(), in.Get<std::uint16_t>()});
      // Neighbours on the same side, so that sampling need not look.
      if (&key != track.keys.data() && glm::dot(key, *(&key - 1)) < 0) key = -key;
    }
    return;
  }
  for (int i = 0; i < Width(track.target.property); ++i) {
    const float low = in.Number(), high = in.Number();
    for (glm::vec4& key : track.keys)
      key[i] = high > low ? low + (high - low) * static_cast<float>(in.Get<std::uint16_t>()) / 65535 : low;
  }
}

}  // namespace

std::string Clip::Write() const {
  Writer out;
  out.Text(name);
  out.Put(length);
  out.Put(wrap);
  out.Put(static_cast<std::uint16_t>(events.size()));
  for (const ClipEvent& event : events) {
    out.Put(event.time);
    out.Text(event.name);
  }
  out.Put(static_cast<std::uint16_t>(tracks.size()));
  for (const Track& track : tracks) {
    out.Text(track.target.name);
    out.Put(track.target.property);
    out.Put(static_cast<std::uint16_t>(track.keys.size()));
    WriteKeys(track, out);
  }
  return std::move(out.bytes);
}

std::shared_ptr<Clip> Clip::Read(std::string_view bytes) {
  Reader in(bytes);
  if (bytes.size() < mark.size() || in.Take(mark.size()) != mark) throw Fault("this is no clip");
  auto clip = std::make_shared<Clip>();
  clip->name = in.Text();
  clip->length = in.Number();
  clip->wrap = in.Get<WrapMode>();
  if (clip->length <= 0) throw Fault("the clip has no length");
  clip->events.resize(in.Get<std::uint16_t>());
  for (ClipEvent& event : clip->events) {
    event.time = in.Number();
    event.name = in.Text();
  }
  clip->tracks.resize(in.Get<std::uint16_t>());
  for (Track& track : clip->tracks) {
    track.target.name = in.Text();
    track.target.property = in.Get<Property>();
    if (track.target.property > Property::Shape) throw Fault("the clip sets something unknown");
    track.keys.resize(in.Get<std::uint16_t>());
    if (track.keys.empty()) throw Fault("a track of the clip is empty");
    ReadKeys(track, in);
  }
  if (!in.Done()) throw Fault("the clip goes on after its end");
  return clip;
}

}  // namespace engine
