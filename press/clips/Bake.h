// Samples a solved clip into the engine's form: metres, left-handed, each bone against its parent.
#pragma once

#include "engine/animate/Clip.h"
#include "press/clips/BodySolver.h"

namespace press {

engine::Clip Bake(const std::string& name, const Script& script, const BodySolver& solver);

}  // namespace press
