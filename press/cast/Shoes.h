// Shoes, cut from the surface around the foot. A heel is made for a foot that the pose tips on its toes.
#pragma once

#include "engine/data/Json.h"
#include "press/cast/Draft.h"

namespace press::cast {

Draft MakeShoes(const Base& base, const Sculptor& sculptor, const engine::Json& cut);

}  // namespace press::cast
