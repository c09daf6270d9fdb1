// How a movement is spread over its time.
#pragma once

#include <cstdint>

#include "engine/data/Record.h"

namespace engine {

enum class Ease : std::uint8_t {
  Linear,
  SineIn,
  SineOut,
  SineInOut,
  QuadIn,
  QuadOut,
  QuadInOut,
  CubicIn,
  CubicOut,
  CubicInOut,
  QuartIn,
  QuartOut,
  QuartInOut,
  QuintIn,
  QuintOut,
  QuintInOut,
  ExpoIn,
  ExpoOut,
  ExpoInOut,
  CircIn,
  CircOut,
  CircInOut,
  BackIn,
  BackOut,
  BackInOut,
  ElasticIn,
  ElasticOut,
  ElasticInOut,
  BounceIn,
  BounceOut,
  BounceInOut,
  Spring,
};
ENUM_NAMES(Ease, Linear, SineIn, SineOut, SineInOut, QuadIn, QuadOut, QuadInOut, CubicIn, CubicOut, CubicInOut, QuartIn,
           QuartOut, QuartInOut, QuintIn, QuintOut, QuintInOut, ExpoIn, ExpoOut, ExpoInOut, CircIn, CircOut, CircInOut,
           BackIn, BackOut, BackInOut, ElasticIn, ElasticOut, ElasticInOut, BounceIn, BounceOut, BounceInOut, Spring)

// From 0 at 0 to exactly 1 at 1.
float Eased(Ease ease, float share);

}  // namespace engine
