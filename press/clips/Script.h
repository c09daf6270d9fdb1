// The texts in content/clips: poses, movements laid over them, ways of walking, and the clips made of these.
// Lengths are centimetres and angles degrees; side channels count away from the body, the others to her left.
#pragma once

#include <filesystem>
#include <glm/glm.hpp>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animate/Curve.h"

namespace press {

// What a pose sets, as in "arm.l.elbow"; "hand.r.at.hip" draws the wrist to a spot.
using Channels = std::map<std::string, double, std::less<>>;

// A place on the body where a wrist can go, given for her left side.
struct Spot {
  std::string bone;
  glm::dvec3 at{};
};

// A way of walking. The game moves her at this speed.
struct Gait {
  double speed = 0, cycle = 0;  // cm a second, seconds for two steps
  double stance = 0;            // the share of the cycle a foot is on the floor
  double front = 0;             // how far ahead it lands
  double track = 0, round = 0;  // half the gap between the feet's lines, and how far a swinging foot bows out
  double lift = 0, strike = 0, push = 0, toeout = 0;
};

// One channel swinging to and fro.
struct Swing {
  std::string channel;
  double size = 0, times = 1, peak = 0;
};

struct ClipScript {
  struct Key {
    double time = 0;
    Channels pose;
    engine::Arrival arrival = engine::Arrival::Smooth;
  };
  struct Layer {
    std::vector<Swing> swings;
    double cycles = 1;  // in the whole clip; 0 keeps step with the gait
    double amount = 1;
  };
  struct Walk {
    Gait gait;
    double phase = 0;
  };
  struct Travel {
    double distance = 0, seconds = 0;
  };
  struct Shape {
    std::string name;
    std::vector<engine::Curve::Key> keys;
  };

  double length = 0;
  bool loops = false;
  std::vector<Key> keys;
  std::vector<Layer> layers;
  std::optional<Walk> walk;
  std::optional<Travel> travel;  // the game moves her; planted feet stay
  std::vector<Shape> shapes;
};

struct Script {
  std::map<std::string, Spot, std::less<>> spots;
  std::map<std::string, ClipScript, std::less<>> clips;
  Channels base;  // what every pose starts from
};

// The texts of a folder in the order of their names, since a pose must be known before another starts from it. Throws
// Fault.
Script ReadScript(const std::filesystem::path& folder);

// The blend shapes that clips drive.
inline constexpr std::string_view faceShapes[] = {"blink", "smile", "talk", "brows", "kiss"};

}  // namespace press
