// Skin and bodysuit: what is left of a figure when all clothes are off.
#pragma once

#include "press/cast/Draft.h"

namespace press::cast {

// mat_001 is skin, mat_002 the skin that short sleeves cover, mat_003 the bodysuit.
Draft MakeBody(const Base& base, const Sculptor& sculptor);

// The smooth surface of the whole figure, finer than the base mesh: bodysuit, clothes and shoes are cut from it.
Surface ClothSurface(const Base& base, const Points& at, int smoothing);

// How far down the arm a point lies, from the shoulder; below zero on the body. In the space of Surface::rest.
float AlongArm(vec3 rest);
bool IsArm(vec3 rest);

}  // namespace press::cast
