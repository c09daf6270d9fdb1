/*
 * Forward declarations for headers that only point or refer to these animation types.
 */
#pragma once

namespace engine {

class AnimatorController;
class Curve;
class Playback;
struct Clip;
struct Pose;

}  // namespace engine
