// A clip as curves: what every channel says at any moment.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "press/clips/Script.h"

namespace press {

class Movement {
 public:
  Movement(const ClipScript& clip, const Channels& base);  // the clip outlives it

  Channels At(double time) const;
  double ShapeAt(std::string_view shape, double time) const;
  double Gone(double time) const;  // cm that the game has moved her by now

 private:
  // A foot changes its place between two keys.
  struct Step {
    double begin = 0, end = 0;    // the keys
    double lift = 0, settle = 1;  // when it travels, as shares of the time between them
    Channels from, to;
  };
  void FindSteps(const std::vector<ClipScript::Key>& keys);
  static void Take(const Step& step, const std::string& foot, double time, Channels& channels);

  const ClipScript& clip_;
  std::map<std::string, engine::Curve> curves_;
  std::map<std::string, std::vector<Step>> steps_;  // by foot
  std::vector<std::pair<std::string, engine::Curve>> shapes_;
};

}  // namespace press
