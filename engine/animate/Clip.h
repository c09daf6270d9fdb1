// A named movement: which things turn, move, grow, fade or change shape, and what is told when. The press writes the
// movements of figures as small files; those of cameras and panels are texts.
#pragma once

#include <cstdint>
#include <functional>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Json;

enum class WrapMode : std::uint8_t { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };

// What a track sets.
enum class Property : std::uint8_t {
  Turn,      // of a bone, against its parent
  Shift,     // metres away from where a bone rests
  Position,  // in the parent
  Angles,    // degrees about x, y and z
  Scale,
  Alpha,
  Shape,  // of a face: how much, 0 to 1
};

struct Target {
  std::string name;  // of a bone or shape, or the path of a child; "." is the object itself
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
  // Bytes or a text that are no clip. The line is 0 where there is none.
  struct Fault : std::runtime_error {
    explicit Fault(const std::string& what, int line = 0) : std::runtime_error(what), line(line) {}
    int line;
  };

  std::string name;
  float length = 0;  // seconds, above 0
  WrapMode wrap = WrapMode::Default;
  std::vector<Track> tracks;
  std::vector<ClipEvent> events;  // in the order of time

  bool Repeats() const { return wrap == WrapMode::Loop || wrap == WrapMode::PingPong; }
  // Where in the clip a time that counts on through all passes lies.
  float Fold(double time) const;

  static Clip Read(std::string_view bytes);                           // throws Fault
  static Clip FromJson(const Json& json, std::string_view name = {});  // throws Fault
  std::string Write() const;
};

}  // namespace engine
