// A named movement: which things turn, move, grow, fade or change shape, and what is told when. The press writes the
// movements of figures as small files; those of cameras and panels are texts.
#pragma once

#include <cstdint>
#include <glm/glm.hpp>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Record.h"

namespace engine {

enum class WrapMode : std::uint8_t { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };
ENUM_NAMES(WrapMode, Default, Once, Loop, PingPong, ClampForever)

// What a track sets.
enum class Property : std::uint8_t {
  Turn,      // against the parent, as a quaternion
  Position,  // in the parent
  Angles,    // the same as Turn, in degrees about x, y and z
  Scale,
  Alpha,
  Shape,  // how much of a blend shape, 0 to 1
};

// Tracks whose name begins like this say what a bone does in shoes with heels, and lie over the others by their height.
inline constexpr std::string_view heelTracks = "heels/";

struct Target {
  std::string name;  // of a shape, or of an object below; also its path, and "." for the object itself
  Property property = Property::Turn;
  bool operator==(const Target&) const = default;
};

struct Track {
  Target target;
  // Evenly spread over the clip, or a single one where nothing moves. Turns are kept as x, y, z, w.
  std::vector<glm::vec4> keys;
};

struct ClipEvent {
  float time = 0;
  std::string name;
};

struct Clip {
  struct Fault : std::runtime_error {
    using std::runtime_error::runtime_error;
  };

  std::string name;
  float length = 0;  // seconds, above 0
  WrapMode wrap = WrapMode::Default;
  std::vector<Track> tracks;
  std::vector<ClipEvent> events;  // in the order of time

  bool Repeats() const { return wrap == WrapMode::Loop || wrap == WrapMode::PingPong; }
  // Where in the clip a time that counts on through all passes lies.
  float Fold(double time) const;

  std::string Write() const;
  static std::shared_ptr<Clip> Read(std::string_view bytes);  // throws Fault for anything but an intact clip
  // As people write it. Null if anything is wrong, which goes into the reading.
  static std::shared_ptr<Clip> FromJson(const Json& json, const std::string& name, Reading& reading);
};

}  // namespace engine
